/** For all tests, in milliseconds. They only end what hangs: no test fails because a machine is slow or busy. */
export const longestTest = 10 * 60_000
/** For one thing that a test waits for. */
export const longestWait = 60_000
