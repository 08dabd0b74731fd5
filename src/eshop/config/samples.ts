// What the cart and the fixed goods list show. Neither has a back end, and no control leads to them.
import type { MallShopGroup, MallSkuCell } from '../api/records'
import thumbnail from './sample.svg'

export const sampleCart = (): MallShopGroup[] => [
  {
    merchantName: '示例耗材店',
    goods: [
      { id: 'sample-1', name: '热敏收银纸', price: '39.90', number: '2', rest: '50', limit: '0', thumbnail },
      { id: 'sample-2', name: '收款码立牌', price: '19.99', number: '1', rest: '80', limit: '0', thumbnail },
    ],
  },
  {
    merchantName: '示例设备店',
    goods: [{ id: 'sample-3', name: '收款云音箱', price: '89.00', number: '1', rest: '12', limit: '3', thumbnail }],
  },
]

export const sampleCells: MallSkuCell[] = [
  { name: '热敏收银纸', price: '39.90', src: thumbnail },
  { name: '收款码立牌', price: '19.99', src: thumbnail },
  { name: '收款云音箱', price: '89.00', src: thumbnail },
  { name: '小票打印机', price: '129.00', src: thumbnail },
]
