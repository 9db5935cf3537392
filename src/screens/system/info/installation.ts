/*
 * Tells by an account's id and status who holds an installation.
 */
import type { InstallationAccount } from '@/api/SystemCliApi'
import { managedInstallation } from '@/api/codes/system'

/**
 * The bound itself is outside: 99999 is still held at the maker, 100000 is not.
 */
const firstResellerId = 100000

/** The account is held at the maker itself. */
export const isMakerAccount = ({ id }: InstallationAccount) => id < firstResellerId
export const isManaged = (account: InstallationAccount | undefined) => account?.status === managedInstallation
export const isDirectAccount = (account: InstallationAccount) => isMakerAccount(account) && !isManaged(account)
