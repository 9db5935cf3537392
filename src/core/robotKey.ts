import { environment } from './environment'

const robotAddress = `${environment.wxWorkRobot}/cgi-bin/webhook/send?key=`

/** The key of a group robot, also when its whole address was pasted. */
export const robotKey = (text: string) => text.replace(robotAddress, '')
export const isRobotKey = (text: string) =>
  /^[\da-f]{8}-[\da-f]{4}-[1-5][\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i.test(text)
