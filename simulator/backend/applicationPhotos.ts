import type { Subject } from './backend.ts'

/** Photos of paper documents for the tax office's applications. */
export const applicationPhotos: Subject = () => {
  let uploads = 0
  return {
    '/api/posPlat/images': () => ({ code: '0', imgUrl: `https://images.example.com/application/${++uploads}.jpg` }),
    '/api/posPlat/createInvoice': ({ invoiceImg }) => (invoiceImg ? { code: 0 } : { code: 1, des: '缺少附件' }),
  }
}
