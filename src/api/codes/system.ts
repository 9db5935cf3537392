/** `status` of an ability of the open platform: how far its contract is. */
export const AbilityStatus = { unsigned: 1, inReview: 2, inForce: 3, refused: 4, expired: 5 }

/** `operator_type` in the log of operations: for whom somebody acted. */
export const OperatorType = { merchant: 1, system: 2, agent: 6 }

/** `operate_type` there. */
export const OperationType = { system: 1, merchant: 2, member: 4 }

/** `level` there. */
export const OperationLevel = { ordinary: 1, warning: 2, urgent: 3 }

/** `level` of a line in an order's log: who may read it. */
export const OrderLogLevel = { everybody: 1, platformAndAgents: 2 }

/** `operator_type` of a line that the platform wrote into an order's log. */
export const platformOperator = 6

/** `source`, wherever it tells whose something is or who did it. */
export const PartyKind = { platform: 1, agent: 2, merchant: 3, member: 4, rider: 5 }

/** `id` of an ability of the open platform. */
export const AbilityId = {
  propertyInsurance: 3,
  campusInsurance: 4,
  sms: 40,
  voice: 41,
  contracts: 50,
  ai: 60,
  vouchers: 70,
}

/** `status` of an order for an ability or for vouchers. */
export const ServiceOrderStatus = {
  toPay: 1,
  toAccept: 2,
  paid: 8,
  completed: 9,
  cancelled: 10,
  refunded: 11,
  timedOut: 12,
}

/** `status` of the installation's account, where somebody else runs and pays for it. */
export const managedInstallation = 3

/** `status` of a task in the message centre. */
export const TodoStatus = { unread: 0, opened: 1, handled: 2 } as const
