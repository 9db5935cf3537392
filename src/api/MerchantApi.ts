export * from './records/merchant'
export * from './records/goods'
export * from './records/money'
