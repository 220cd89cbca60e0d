/** The ways to print that a device chooses among where the shop's printers have no templates. */
export const PrintMode = { LOCAL: 0, CLOUD: 1, LOCAL_AND_CLOUD: 2, PC: 3 } as const;

export type PrintMode = (typeof PrintMode)[keyof typeof PrintMode];
