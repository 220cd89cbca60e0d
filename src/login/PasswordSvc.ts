import { operation } from '../net/operation';

const checkHasPassword = operation<{ hasPassword?: boolean }>('vx-config-checkHasPassword');
const checkPassword = operation('vx-mdm-staff-checkPassword');
const updatePassword = operation('vx-mdm-staff-updateRofaPassword');

/** The password of whoever is logged in. */
export const PasswordSvc = {
  /** Who has only logged in with codes so far has none. */
  async isSet(): Promise<boolean | undefined> {
    const { data } = await checkHasPassword();
    return data?.hasPassword;
  },

  /** Rejects unless it is this one. */
  check: (password: string) => checkPassword({ password }),

  setFirst: (newPassword: string) => updatePassword({ newPassword }),

  change: (oldPassword: string, newPassword: string) =>
    updatePassword({ oldPassword, newPassword }),
};
