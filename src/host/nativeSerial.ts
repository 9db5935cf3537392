// A program file of its own: it loads native code, which not every machine can.
export { SerialPort } from 'serialport'
