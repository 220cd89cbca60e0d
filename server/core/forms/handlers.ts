import type { Handler } from '../people/session';
import type { Common, Fields, Value } from './form';
import type { Forms } from './forms';

/** A form that may hold anything holds those as well. */
type Given<Sent> = string extends keyof Sent ? Sent : Sent & Common;

interface AllForms extends Forms {
  /** A method of our own says beside its handler what it gets. */
  [method: string]: Value;
}

/** Methods by name, each with the form that it gets. */
export type Handlers = { [Method in keyof AllForms]?: Handler<Given<AllForms[Method]>> };

/** Does the work of a method that every server has; `Own` is what only ours reads beside what is promised. */
export type HandlerOf<Method extends keyof Forms, Own extends string = never> = Handler<
  Given<Forms[Method] & Fields<Own>>
>;
