import { textOf } from '@/ui/text'
import { MESSAGES } from './messages'

/** Maps the raw errors of tax devices, invoice platforms and the back end to messages for the merchant. */
type Advice = readonly [beginning: string, advice: string]

const youCan = (problem: string, ...steps: string[]) => [problem, '您可以：', ...steps].join('\n')

const BUSY = '获取操作结果失败，请调用相应接口查询当前操作结果或稍后查询'
const busyWhileIssuing: Advice = [
  BUSY,
  youCan('当前系统繁忙。', '稍后再试。若多次尝试失败，请联系后台维护人员协助解决。'),
]
const busy: Advice = [BUSY, youCan('当前系统繁忙。', '稍后再试。若多次尝试失败，请联系当地后台维护人员协助解决。')]
const noInvoicesLeft: Advice = [
  '09D106:没有找到指定的数据',
  youCan(
    '您的该类型发票剩余数量为0,将无法正常完成开票：您尚未购买发票或未完成发票税控盘录入。',
    '1) 在线或前往当地税局大厅完成发票购买；',
    '2) 在“我的”栏目下，访问“发票管理”-->“网上申领”-->“申领发票录入税控盘”完成发票录入。',
  ),
]

/** A text counts when it begins with the words, not when it only holds them. */
const advisor =
  (advices: Advice[], otherwise = (text: string) => text) =>
  (text: string): string =>
    advices.find(([beginning]) => text.startsWith(beginning))?.[1] ?? otherwise(text)

const EXPECTED_FAILURES = [
  '通过统一受理平台查询数据失败:数据库中无该纳税人申领信息',
  '通过统一受理平台查询数据失败:数据库中无该纳税人购票信息',
  '该商品名称已存在商品编码',
  '购货单位识别号有误',
  '电子发票尚未生成，请稍后重试',
  '09D101:已超过单张发票开票金额限额',
  '09D106:没有找到指定的数据',
  '已超过单张发票开票金额限额',
  '电子发票尚未生成',
  '00D103:发票已用完',
]

/**
 * Whether a failure's text only says that the device hasn't answered yet: what was requested may have been done, or may
 * still be.
 */
export const hasNoResultYet = (text: unknown) => textOf(text).startsWith('获取操作结果失败')

/** The app's texts, and advice in place of the raw words of devices and platforms. All of it is plain text. */
export const returnCode = {
  getMsg: (code: keyof typeof MESSAGES): string => MESSAGES[code],

  invoiceApplySynchronizationError: advisor([
    [
      '局端服务异常，访问局端返回错误码',
      youCan(
        '税局服务器连接异常。',
        '1) 稍等几分钟再做尝试；',
        '2) 与当地税局联系咨询；',
        '3) 请联系后台维护人员人员协助解决。',
      ),
    ],
    [
      '通过统一受理平台查询数据失败:数据库中无该纳税人购票信息',
      youCan(
        '您的发票申领尚未成功',
        '1)若您已进行网上发票申领，请在“发票管理”-->“网上申领”-->“申领发票管理”查询确认发票申领状态；',
        '2)若您还未申领，请在线或前往当地税局大厅完成发票申领。',
      ),
    ],
  ]),

  invoiceError: advisor(
    [
      [
        '09D101:已超过单张发票开票金额限额',
        youCan(
          '本次开票金额超出您的单张发票限额；',
          '1) 将此张发票拆分为多张进行开具;',
          '2) 前往税局大厅提高单张发票限额。',
        ),
      ],
      [
        '09D11F:超过离线开票限定时长',
        youCan(
          '您有发票未上传或未抄报。',
          '1) 打开“发票管理”模块，使用“发票上传及验签结果查询”或“发票抄报”功能查看发票上传及抄报状态；',
          '2) 联系后台维护人员协助解决',
        ),
      ],
      busyWhileIssuing,
      noInvoicesLeft,
      [
        '<![CDATA[接口调用发生异常, 错误类型：[java.lang.ClassCastException: java.util.HashMap cannot be cast to java.lang.String]]]>',
        '该平台不支持卷票开具',
      ],
      ["Column 'xhdwmc' connot be null", '企业销方信息不能为空，请先配置'],
    ],
    (text) => text.replace(/[<>]/g, ''),
  ),

  SendElectronicTicketAgainError: advisor([
    [
      '电子发票尚未生成，请稍后重试',
      youCan(
        '您开具的电子发票文件尚未生成：网络环境异常或开票高峰时间段需排队处理。',
        '1) 稍等几分钟再做尝试；',
        '2) 检查您的网络环境是否异常；',
        '3) 联系后台维护人员协助解决。',
      ),
    ],
  ]),

  addCustomGoodsError: advisor([
    [
      '该商品名称已存在商品编码',
      youCan(
        '您本次添加的开票商品已存在。',
        '如果您要添加同类型商品，可以换个名称再做添加，例如：“餐饮费”改名为“餐饮服务费” 。',
      ),
    ],
  ]),

  invoiceConfigPlatformQueryError: advisor([
    ['00F101:税控盘不存在', youCan('您的税控盘未安装或未被系统识别。', '联系后台维护人员帮助解决。')],
    ['查无数据', youCan('您的开票设备查询未成功：云端开票设备未能成功配置。', '联系后台维护人员协助解决。')],
    busy,
  ]),

  queryInvoiceDetailError: advisor([busy, noInvoicesLeft]),
  invoiceApplyEntryError: advisor([busy]),
  queryDeviceError: advisor([busy]),

  /** The cloud-log level of a failure. An expected failure is one that the merchant can fix. */
  getLogLevel: (text: string): '4' | '5' => (EXPECTED_FAILURES.some((words) => text.startsWith(words)) ? '4' : '5'),
}
