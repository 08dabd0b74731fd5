import type { Subject } from './backend.ts'

/** Who may sign in. */
export const accounts: Subject = ({ accounts }) => ({
  '/api/vovudOru/getStaffInfo': ({ id }) => {
    const staff = accounts.find(({ record }) => String(record.id) === String(id))
    return staff ? { code: 0, result: staff.record } : { code: 404, des: '没有这个员工' }
  },
})
