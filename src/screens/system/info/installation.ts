import type { InstallationAccount } from '@/api/SystemCliApi'

const firstResellerId = 100000

/** The account is held at the maker itself. */
export const isMakerAccount = ({ id }: InstallationAccount) => id < firstResellerId
/** Somebody else runs and pays for the installation. */
export const isManaged = (account: InstallationAccount | undefined) => account?.status === 3
export const isDirectAccount = (account: InstallationAccount) => isMakerAccount(account) && !isManaged(account)
