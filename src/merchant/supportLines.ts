import { reactive } from 'vue'

export const supportLines = reactive({ channelBdTel: '', agentSupportTel: '', platformSupportTel: '' })

export async function getChannelBdTel(): Promise<void> {}
