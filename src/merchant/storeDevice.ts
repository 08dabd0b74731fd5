import { showAlert } from '@/ui/popups'

/** For a store without a tax device: only the head office can set one up. */
export const StoreInvoiceConfigTips = () => void showAlert('请联系总部管理员设置开票设备', { title: '提示' })
