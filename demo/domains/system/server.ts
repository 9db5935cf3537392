import type { Domain } from '../../kit'
import { eventHandlers } from '../../messages'

/** A load that breathes, so that the gauges move. */
const wave = (middle: number, range: number, minutes: number) =>
  middle + range * Math.sin((Date.now() / 60_000 / minutes) * 2 * Math.PI)
const gigabyte = 1024 ** 3

eventHandlers.server = () => {
  const ram = wave(46, 6, 3)
  return {
    os: 'linux',
    cpu: Math.round(wave(23, 14, 1)),
    cpu_num: 8,
    cpu_stats: { online_cpus: 8 },
    ram: Math.round(ram),
    ram_total_mb: 16_384,
    ram_used_mb: Math.round((16_384 * ram) / 100),
    disk: 38,
    disk_total_gb: 500,
    disk_used_gb: 190,
    goroutine_num: Math.round(wave(412, 60, 2)),
    memory_stats: { usage: 1.6 * gigabyte, limit: 4 * gigabyte },
    network: {
      tx_bytes: Math.round(Date.now() / 10) % (90 * gigabyte),
      rx_bytes: Math.round(Date.now() / 14) % (60 * gigabyte),
    },
  }
}

export const server: Domain = {}
