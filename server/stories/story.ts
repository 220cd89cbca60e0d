import { isDeepStrictEqual } from 'node:util';
import { expect, test } from 'vitest';
import { type Figures, figures } from './figures';

/** What a word of a page stands for: "paid 400" is short for several figures. */
export type Words = Record<string, (figure: number) => string>;

/** By name, each with the figures of which any is right. */
type Right = Record<string, number[]>;

/** Reads "drawer 100, points 400 or 500"; of two parts with the same name the later one holds. */
function readRight(text: string, words: Words): Right {
  const right: Right = {};
  for (const part of text.split(', ').filter(Boolean)) {
    const [, name, numbers] = /^(.+?) (-?[\d.]+(?: or -?[\d.]+)*)$/.exec(part) ?? [];
    if (!name) throw new Error(`No figure: ${part}`);
    const all = numbers.split(' or ').map(Number);
    if (words[name]) Object.assign(right, readRight(words[name](all[0]), words));
    else right[name] = all;
  }
  return right;
}

/** Those of a day are compared only where somebody asks for them. */
const isOfDay = (name: string) => name.endsWith(' today');

/** The figures that change; several texts are outcomes of which each is right. */
export type Outcome = string | string[];

export interface Page {
  words?: Words;
  /** What it reads, where that is more than everybody's figures. */
  read?: () => Figures;
  /** Figures that aren't on this page. */
  ignored?: RegExp;
  /** Those that come of others, and needn't be named. */
  follows?: Record<string, (changeOf: (name: string) => number) => number>;
}

/**
 * Compares the figures with those before a story. What isn't named has to be as it was.
 */
export function expectChanges(
  before: Figures,
  right: Outcome,
  page: Page = {},
  after: Figures = (page.read ?? figures)(),
) {
  const names = [...new Set([...Object.keys(before), ...Object.keys(after)])];
  const changeOf = (name: string) =>
    Math.round(((after[name] ?? 0) - (before[name] ?? 0)) * 100) / 100 || 0;
  const outcomes = [right].flat().map((text) => {
    const named = readRight(text, page.words ?? {});
    const others = names.filter(
      (name) => !(name in named) && !isOfDay(name) && !page.ignored?.test(name) && changeOf(name),
    );
    const told = [...Object.keys(named), ...others, ...Object.keys(page.follows ?? {})];
    return {
      is: Object.fromEntries(told.map((name) => [name, changeOf(name)])),
      shouldBe: Object.fromEntries(
        told.map((name) => {
          const any = named[name] ?? [page.follows?.[name]?.(changeOf) ?? 0];
          return [name, any.includes(changeOf(name)) ? changeOf(name) : any[0]];
        }),
      ),
    };
  });
  const { is, shouldBe } =
    outcomes.find((one) => isDeepStrictEqual(one.is, one.shouldBe)) ?? outcomes[0];
  expect(is).toEqual(shouldBe);
}

/** Tells stories in a shop: each begins on its first morning, and is a test of its own. */
export function storiesIn(open: () => void, page: Page = {}) {
  const told = (live: () => unknown, right: Outcome) => async () => {
    open();
    const before = (page.read ?? figures)();
    await live();
    expectChanges(before, right, page);
  };
  type Tell = (name: string, live: () => unknown, right: Outcome) => void;
  const story: Tell = (name, live, right) => test(name, told(live, right));
  /** The right outcome is known, the shop doesn't come to it yet. */
  const fails: Tell = (name, live, right) => test.fails(name, told(live, right));
  return Object.assign(story, { fails });
}
