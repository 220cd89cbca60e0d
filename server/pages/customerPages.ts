/*
 * Maps request paths to the functions that build their pages as strings. Each entry is called with
 * the URL, the nonce and, after a button press, the form; the inline wrappers reorder or reduce
 * these for pages that take less, and pass an empty string when the query has no token.
 */
import { memberCardPath } from '../customer/memberCards';
import { sharedStylePath } from '../goods/sharedStyle';
import { attendancePage } from './attendancePage';
import { couponPage, couponPagePath } from './couponPage';
import { goodsPage } from './goodsPage';
import { mallPage, mallPath } from './mallPage';
import { memberCardPage } from './memberCardPage';
import type { PageForm } from './PageForm';
import { purchasePage } from './purchasePage';
import { ticketPage, ticketPath } from './ticketPage';
import { topUpPage } from './topUpPage';
import { tryOnPage, tryOnPath } from './tryOnPages';

/** `form` is what a button of the page has sent; scripts run with the nonce. */
type CustomerPage = (url: URL, nonce: string, form?: PageForm) => string;

/** What opens on any phone without a login. */
export const customerPages: Record<string, CustomerPage> = {
  '/web/attendance': attendancePage,
  // couponPage takes the form as its second argument, where a direct entry would hand it the
  // nonce.
  [couponPagePath]: (url, _nonce, form) => couponPage(url, form),
  [sharedStylePath]: goodsPage,
  [mallPath]: mallPage,
  [memberCardPath]: memberCardPage,
  '/web/purchase': ({ searchParams }) => purchasePage(searchParams.get('token') ?? ''),
  [ticketPath]: ticketPage,
  '/web/topUp': ({ searchParams }, _nonce, form) =>
    topUpPage(searchParams.get('token') ?? '', form),
  [tryOnPath]: tryOnPage,
};
