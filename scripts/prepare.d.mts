/**
 * Types for the helpers of prepare.mjs; `never` on `stop` lets TypeScript treat code after it as
 * unreachable.
 */
export const root: string
export function stop(message: string): never
export function run(command: string, args: string[], options?: object): boolean
export function install(): void
export function build(folder?: string, given?: Record<string, string>): void
export function buildSamples(): void
export function chromium(): string
export function testBrowser(): string
export function useDemoServices(): void
