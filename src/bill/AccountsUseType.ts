/** The account screen shows the accounts, or hands the tapped one to its caller. */
export const AccountsUseType = { VIEW_DETAIL: 'detail', CALLBACK: 'callback' } as const;
