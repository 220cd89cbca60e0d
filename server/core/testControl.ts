import type { Form } from './people/session';

interface Rule {
  delayMs?: number;
  /** Cuts the connection: before the server did anything, or when all is stored. */
  drop?: 'before' | 'after';
  /** Answers with this message instead. */
  refuse?: string;
  code?: number;
  /** How many calls it holds for; without a number until it is changed. */
  times?: number;
  /** What holds for all that is asked once this call has been made: a save arrives, and then the line is gone. */
  afterwards?: Rule;
}

const rules = new Map<string, Rule>();
const calls = new Map<string, Form[]>();
let isOn = false;

/** Lets tests play a slow, broken or refusing server. Does nothing unless the server was started for tests. */
export const testControl = {
  start(on: boolean) {
    isOn = on;
    testControl.reset();
  },

  /** Sets what happens to the calls of a method; "*" stands for all of them. */
  set(method: string, rule: Rule = {}) {
    rules.set(method, { ...rule });
  },

  reset() {
    rules.clear();
    calls.clear();
  },

  /** The forms with which a method was called since the last reset. */
  calls: (method: string) => calls.get(method) ?? [],

  /** Notes a call and gives the rule that holds for it. */
  take(method: string, form: Form): Rule {
    if (!isOn) return {};
    calls.set(method, [...testControl.calls(method), form]);
    const name = rules.has(method) ? method : '*';
    const rule = rules.get(name);
    if (!rule) return {};
    if (rule.afterwards) {
      rules.clear();
      rules.set('*', rule.afterwards);
      return rule;
    }
    if (rule.times !== undefined) {
      rule.times -= 1;
      if (rule.times <= 0) rules.delete(name);
    }
    return rule;
  },

  get isOn() {
    return isOn;
  },
};
