import { nameLimit } from '../../src/core/texts/nameLimit';
import { escaped } from '../core/documents/html';
import type { Session } from '../core/people/session';
import type { PageForm } from './PageForm';

/**
 * A page on which a shop settles its text messages; `sent` is what its button has sent, and `receivers` are
 * the customers whom that concerns.
 */
export type SmsPage = (session: Session, sent?: PageForm, receivers?: number[]) => string;

export const form = (content: string, button = '保存') =>
  `<form method="post">${content}<p><button>${button}</button></p></form>`;

const MOST_CHARACTERS = 12;

export const signField = (sign = '') =>
  `<input name="sign" required maxlength="${nameLimit('', MOST_CHARACTERS)}" placeholder="店铺名称" value="${escaped(sign)}">`;

export const BACK = '<button data-back>返回</button>';
