import type { Subject } from './backend.ts'
import type { Fields } from './fields.ts'
import type { Account } from './shop.ts'

const CITIES: Record<string, { id: number; cityName: string }[]> = {
  33: [
    { id: 3301, cityName: '杭州市' },
    { id: 3302, cityName: '宁波市' },
    { id: 3303, cityName: '温州市' },
  ],
  32: [
    { id: 3201, cityName: '南京市' },
    { id: 3205, cityName: '苏州市' },
  ],
}
const PROVINCES = [
  { id: 33, provinceName: '浙江省' },
  { id: 32, provinceName: '江苏省' },
]
