/*
 * Turns a catalogue entry into the labelled rows that describe a commodity code, in the order they
 * are listed. Each row is spread over a default `missing` text of 无, so a row with its own
 * `missing` overrides it.
 */
import type { CommodityCodeItem } from '@/services/replies/invoices'
import type { Fact } from '@/ui/Facts.vue'

/**
 * Just an exact 'Y' reads 是. An absent flag reads 否 like any other value, so these rows don't
 * reach the 无 default.
 */
const yesOrNo = (flag?: string) => (flag === 'Y' ? '是' : '否')

/** All that the catalogue says about a code. */
export const codeFacts = (code: CommodityCodeItem): Fact[] =>
  [
    { label: '商品编码', value: code.SPBM },
    { label: code.SPBMJC ?? '', value: code.SPMC, missing: '' },
    { label: '说明', value: code.SM },
    { label: '增值税税率', value: code.ZZSSL },
    { label: '关键字', value: code.GJZ, missing: '' },
    { label: '是否汇总项', value: yesOrNo(code.HZX) },
    { label: '可用状态', value: yesOrNo(code.KYZT) },
    { label: '增值税特殊管理', value: code.ZZSTSGL },
    { label: '增值税政策依据', value: code.ZZSZCYJ },
    { label: '消费税管理', value: code.XFSGL },
    { label: '消费税政策依据', value: code.XFSZCYJ },
    // The catalogue has no field of its own for this row.
    { label: '增值税特殊内容代码', value: code.ZZSZCYJ },
    { label: '统计局编码或国民行业代码', value: code.TJJBM },
    { label: '海关进出口商品品目', value: code.HGJCKSPPM },
    { label: '商品编码的入库时间', value: code.GXSJ },
    { label: '编码表版本号', value: code.BB },
    { label: '启用时间', value: code.QYSJ },
    { label: '过渡期截止时间', value: code.GDQJZSJ },
  ].map((fact) => ({ missing: '无', ...fact }))
