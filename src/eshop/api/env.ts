import { SERVER_ENV } from '@/platform/configuration'

const PAY_URL = SERVER_ENV.get('MALL_PAY_HOST') ?? SERVER_ENV.get('HOST3') ?? ''

/** The mall's build profile. */
export const EnvConf = {
  URL: SERVER_ENV.get('MALL_HOST') ?? SERVER_ENV.get('HOST') ?? '',
  PAY_URL,
  H5_CASHIER:
    SERVER_ENV.get('MALL_H5_CASHIER') ?? `${PAY_URL.replace(/^(\w+:\/\/[^:/]+).*/, '$1')}/pay/weixin/mobile_test.php`,
  PACKAGE_ID: SERVER_ENV.get('APP_PACKAGE_ID') ?? 'app.merchant',
  /** Whether the product page offers the cart. */
  SHOW_CART: false,
}
