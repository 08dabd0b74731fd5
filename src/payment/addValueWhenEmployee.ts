import { employeeFields } from '@/services/backend/RequestSrvData'

/** Puts an employee's store and operator into a request that the native side sends. */
export const addValueWhenEmployee = <Request extends object>(request: Request) => ({ ...request, ...employeeFields() })
