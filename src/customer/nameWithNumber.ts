/*
 * Joins a customer's name and shown number with a space, leaving out whichever of them is empty.
 */
import { shownNumber } from './shownNumber';

export const nameWithNumber = (customer: { name?: string; mobile?: string }) =>
  [customer.name, shownNumber(customer)].filter(Boolean).join(' ');
