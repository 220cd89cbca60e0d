/** On which day an account moves by what a bill was changed by: today, the bill's own, or that is to be asked. */
export type MoneyDay = 'today' | 'then' | 'ask';
