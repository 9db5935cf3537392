import { describe, expect, it } from 'vitest'
import { articleFileUrl } from './articleFiles'

const own = 'https://img.oss.example'
const wide = { width: 800, quality: 100 }

describe('addresses of files in a text', () => {
  it.each([
    [
      'its own domain',
      { id: 0, url: own },
      'a.png',
      wide,
      `${own}/a.png?x-oss-process=image/interlace,1/resize,m_lfit,w_800/quality,q_100`,
    ],
    [
      'another domain',
      { id: 0, url: 'https://cdn' },
      'a.png',
      wide,
      'https://cdn/a.png?x-oss-process=image/interlace,1/resize,m_lfit,w_800/quality,q_100&image_process=resize,w_800/quality,q_100',
    ],
    ['the second kind', { id: 1, url: own }, 'a.png', wide, `${own}/a.png?imageView2/2/w/800/q/100`],
    ['the second kind, animated', { id: 1, url: own }, 'a.gif', wide, `${own}/a.gif`],
    [
      'the proxied kind',
      { id: 3, url: 'host', bucket: 'b1' },
      'x/1.jpg',
      wide,
      'https://host/p/800x,fit,q100/b1/x/1.jpg',
    ],
    [
      'the proxied kind, the bucket in the key',
      { id: 3, url: 'host', bucket: 'b1' },
      'x/b1/1.jpg',
      wide,
      'https://host/p/800x,fit,q100/x/b1/1.jpg',
    ],
    [
      'the proxied kind, as it is',
      { id: 3, url: 'host', bucket: 'b1' },
      'x/1.mp4',
      undefined,
      'https://host/b1/x/1.mp4',
    ],
    ['the fourth kind', { id: 4, url: own }, 'a.png', wide, `${own}/a.png?imageMogr2/thumbnail/800x5000>/quality/100`],
    ['an unknown kind', { id: 9, url: own }, 'a.png', wide, `${own}/a.png`],
  ])('on %s', (_, service, key, picture, address) =>
    expect(articleFileUrl(key, service, picture, 'oss.example')).toBe(address),
  )
})
