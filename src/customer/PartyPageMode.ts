/** What the page of a customer or supplier is opened for. */
export const PartyPageMode = {
  detail: 'detail',
  edit: 'edit',
  add: 'add',
} as const;

export type PartyPageMode = (typeof PartyPageMode)[keyof typeof PartyPageMode];
