/** Goods are on sale for at most a year; 0 stands for no end. */
export const MOST_SALE_DAYS = 365;

export const areSaleDays = (days: number) => days >= 0 && days <= MOST_SALE_DAYS;
