// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { fileNameOf, storageAnswer } from './upload'

// Each row gives a status, a body, whether the file counts as stored and, in some rows, the
// message. A status of 200 isn't enough when the body is an HTML page or has a code from 40000 up,
// while the codes 0 and 200 lie below that limit and pass.
it.each([
  [204, '', true],
  [200, '{"code":20000,"data":{"item":{"id":1}}}', true],
  [200, '{"key":"upload/a.png","hash":"b"}', true],
  [201, '<?xml version="1.0"?><PostResponse><Key>upload/a.png</Key></PostResponse>', true],
  [200, '{"code":40000,"msg":"文件夹已满"}', false, '文件夹已满'],
  [
    403,
    '<?xml version="1.0"?><Error><Code>AccessDenied</Code><Message>Access denied</Message></Error>',
    false,
    'Access denied',
  ],
  [200, '<html><body>请先登录网络</body></html>', false],
  [500, '', false],
  [200, '<!DOCTYPE html><head><meta charset="utf-8"><title>登录</title></head>', false],
  [200, 'OK', true],
  [200, '{"Status":"OK"}', true],
  [200, '{"code":200,"key":"upload/a.png"}', true],
  [200, '{"code":0,"msg":"success"}', true],
  [503, 'busy', false],
])('a storage that answers %i %s has the file: %s', (status, text, stored, message?: string) => {
  // The message is compared only in rows that name one.
  expect(storageAnswer(status, text)).toMatchObject({ stored, ...(message && { message }) })
})

it('names a picture from an address', () => {
  // The query goes first, so the dot in "x=1.5" isn't taken for that of an extension.
  expect(fileNameOf('https://example.com/a/b.png?x=1.5#c')).toBe('b.png')
  expect(fileNameOf('https://example.com/a/b')).toMatch(/^\w{6}\.png$/)
})
