// @vitest-environment happy-dom
import { describe, expect, it } from 'vitest'
import { base64Url, cutText, isStorageKey, isStoredFile, storedFileUrl } from './storedFile'

const size = { width: 800, height: 800, quality: 100 }
const own = 'https://img.oss.example'
const at = (id: number, url = own, bucket = 'img') => ({ id, url, bucket })

describe('addresses of stored files', () => {
  it.each([
    ['https://a/b.png', false],
    ['/b.png', false],
    ['wxfile://x', false],
    ['abc', false],
    ['goods/a.png', true],
  ])('%s is a key: %s', (key, isKey) => expect(isStorageKey(key)).toBe(isKey))

  it.each([
    [
      'its own domain',
      at(0),
      size,
      `${own}/a.png?x-oss-process=image/interlace,1/resize,m_lfit,w_800,h_800/quality,q_100`,
    ],
    [
      'another domain',
      at(0, 'https://cdn'),
      size,
      'https://cdn/a.png?x-oss-process=image/interlace,1/resize,m_lfit,w_800,h_800/quality,q_100&image_process=resize,s_800/quality,q_100',
    ],
    [
      'a wide box',
      at(0, 'https://cdn'),
      { ...size, width: 300, height: 200 },
      'https://cdn/a.png?x-oss-process=image/interlace,1/resize,m_lfit,w_300,h_200/quality,q_100&image_process=resize,h_200/quality,q_100',
    ],
    ['the second kind', at(1), size, `${own}/a.png?imageView2/2/w/800/h/800/q/100`],
    ['the proxied kind', at(3, 'host'), size, 'https://host/p/800x800,fit,q100/img/a.png'],
    ['the proxied kind, as a file', at(3, 'host'), undefined, 'https://host/img/a.png'],
    ['the fourth kind', at(4), size, `${own}/a.png?imageMogr2/thumbnail/800x800>/quality/100`],
    ['an unknown kind', at(9), size, `${own}/a.png`],
    ['no picture', at(0), undefined, `${own}/a.png`],
  ])('on %s', (_, service, picture, address) =>
    expect(storedFileUrl('a.png', service, picture, [], 'oss.example')).toBe(address),
  )

  it('leaves animated pictures and buckets in keys alone', () => {
    expect(storedFileUrl('a.gif', at(1), size)).toBe(`${own}/a.gif`)
    expect(storedFileUrl('img/a.png', at(3, 'host'), size)).toBe('https://host/p/800x800,fit,q100/img/a.png')
  })

  it('lays watermarks one above the other', () => {
    const marks = [
      { type: 'image', content: 'http://x/logo.png' },
      { content: '一店' },
      { content: '二店', size: 30, color: 'ff0000' },
    ]
    const address = storedFileUrl('a.png', at(0), size, marks, 'oss.example')
    expect(address).not.toContain('watermark,image')
    expect(address).toContain(
      `text_${base64Url('一店')},type_d3F5LW1pY3JvaGVp,size_24,color_ffffff,shadow_100,g_sw,x_20,y_20`,
    )
    expect(address).toContain(`text_${base64Url('二店')},type_d3F5LW1pY3JvaGVp,size_30,color_ff0000,g_sw,x_20,y_50`)
    expect(storedFileUrl('a.png', at(4), size, marks)).toContain(
      `|watermark/2/text/${base64Url('二店')}/fontsize/30/fill/${base64Url('#ff0000')}/gravity/southwest/dx/20/dy/50`,
    )
    expect(storedFileUrl('a.png', at(1), size, marks)).toMatch(
      /\|watermark\/3\/text\/.*\/dy\/10\/text\/.*\/dy\/40\/ignore-error\/1$/,
    )
  })

  it.each([
    [0, 'https://files.example/bucket/', 'https://files.example/bucket/a.png?x=1', true],
    [0, 'http://files.example', 'https://files.example/a.png', true],
    [3, 'files.example', 'https://files.example/p/80x80,fit,q100/bucket/a.png', true],
    [0, 'https://files.example/bucket', 'https://files.example/bucket/../other/a.png', false],
    [0, 'https://files.example', 'https://files.example.bad.example/a.png', false],
    [0, 'https://files.example', 'https://files.example@bad.example/a.png', false],
    [0, 'https://files.example', '//bad.example/a.png', false],
    [0, '', 'https://bad.example/a.png', false],
  ])('storage %i at %j holds %s: %s', (id, url, address, isStored) => {
    expect(isStoredFile(address, { id, url })).toBe(isStored)
  })

  it('cuts texts that the service would refuse', () => {
    expect(cutText('a'.repeat(61))).toBe('a'.repeat(61))
    expect(cutText('a'.repeat(62))).toBe(`${'a'.repeat(61)}...`)
    expect(cutText('汉'.repeat(21))).toBe(`${'汉'.repeat(20)}...`)
  })
})
