/** Whether the list of provinces, cities and districts is that of a shop with this currency. */
export const hasProvinces = (currency = 'CNY') => ['CNY', 'HKD', 'TWD'].includes(currency);
