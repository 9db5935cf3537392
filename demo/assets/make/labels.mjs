// The picture that stands for a code on the label designer's canvas.
import { join } from 'node:path'
import QRCode from 'qrcode'

await QRCode.toFile(join(import.meta.dirname, '../diy/demo/qrcode.png'), '演示二维码', { margin: 1, width: 200 })
