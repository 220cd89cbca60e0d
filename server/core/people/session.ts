import { SESSION_ENDED } from '../../../src/net/sessionEnded';
import type { Value } from '../forms/form';

/** What a request sends: its own fields and those of `jsonParam`, merged. */
// biome-ignore lint/suspicious/noExplicitAny: forms have as many shapes as there are methods
export type Form = Record<string, any>;

/** Who asks. */
export interface Session {
  id: string;
  unitId: number;
  shopId: number;
  userId: number;
  isBoss: boolean;
  /** The address under which the caller reached the server. */
  origin: string;
  /** So many the money of a saved bill has that is changed; else the shop says it. */
  decimals?: number;
  /** The server does now what it was asked for, and allowed, before. */
  isRepeated?: boolean;
  /** It isn't the business itself that writes in its books: a customer gives its goods back. */
  isByBuyer?: boolean;
}

/** The owner of a shop, as whom the server works where nobody is logged in. */
export const ownerOfShop = ({
  unitId,
  shopId = 0,
}: Pick<Session, 'unitId'> & Partial<Pick<Session, 'shopId'>>): Session => ({
  id: '',
  unitId,
  shopId,
  userId: 0,
  isBoss: true,
  origin: '',
});

/** Does what a method is asked for, by a form that holds `Sent`. */
export interface Handler<Sent = Form> {
  (form: Sent, session: Session): unknown;
  /** It changes data: its method has to say who may call it. */
  writes?: boolean;
  /** The method says who may call it. */
  isAllowed?: boolean;
}

/** Marks what a method can't do before it says who may call it. */
export const writing = <Sent = Form>(handler: Handler<Sent>): Handler<Sent> =>
  Object.assign((form: Sent, session: Session) => handler(form, session), { writes: true });

/** What a request gets back. */
export interface Reply {
  code: number;
  msg: string;
  data?: Value;
  subCode?: number;
  shopTime?: string;
}

export class Refusal extends Error {
  constructor(
    message: string,
    readonly code: number,
    /** Further fields of the answer, such as `subCode`, `msgId` or `data`. */
    readonly extra: object,
  ) {
    super(message);
  }
}

/** Ends the request with a message for the user; nothing that it wrote stays. */
export function refuse(message: string, code = -1, extra: object = {}): never {
  throw new Refusal(message, code, extra);
}

const LOG_IN_AGAIN = `${SESSION_ENDED}，请重新登录`;

/** Nobody is logged in with this session, or not any more; the application tells by the field. */
export const refuseSession = (): never => refuse(LOG_IN_AGAIN, -1, { data: { isLoggedOut: true } });

/** A saved record that somebody changes is done with: what he entered can go on as a new one. */
export const refuseEnded = (message: string): never =>
  refuse(message, -1, { data: { isEnded: true } });

/** An answer with a code of its own that nevertheless keeps what the request wrote. */
export class CodedAnswer {
  constructor(
    readonly code: number,
    readonly msg: string,
    readonly data: object | null = null,
    readonly subCode?: number,
  ) {}
}

/** Adds the sentence that the application shows after a success. */
export const saying =
  <Sent = Form>(msg: string, handler: Handler<Sent>): Handler<Sent> =>
  (form, session) =>
    new CodedAnswer(0, msg, handler(form, session) as object);
