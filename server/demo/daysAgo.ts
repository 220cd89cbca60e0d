import { dateText } from '../core/records/record';

export const DAY_MS = 24 * 60 * 60 * 1000;

/** The day so many days before today; below 0, one that comes. */
export const daysAgo = (days: number) => dateText(new Date(Date.now() - days * DAY_MS));
