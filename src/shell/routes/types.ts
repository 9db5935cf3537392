export type * from '@/core/routeTypes'
