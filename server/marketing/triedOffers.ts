/**
 * What pieces cost under an offer, found for tests by trying every way to use it. That is slow, and it
 * shares nothing with how the till counts.
 */
export type Step = [num: number, value: number];

/** Every way to take some of the pieces, as numbers whose bits stand for them. */
const waysToTake = (prices: number[]) =>
  Array.from({ length: 2 ** prices.length }, (_, way) => way);
const taken = (prices: number[], way: number) =>
  prices.filter((_price, index) => way & (1 << index));
const total = (prices: number[]) => prices.reduce((sum, price) => sum + price, 0);

/** What is paid where `off` says what pieces that all take part save; any may stay out of it. */
const bestTaking = (prices: number[], off: (cheapestFirst: number[]) => number) =>
  total(prices) -
  Math.max(...waysToTake(prices).map((way) => off(taken(prices, way).sort((a, b) => a - b))));

export const tried = {
  /** So many for a price: the cheapest of all ways to put the pieces into heaps. */
  countPrice(prices: number[], steps: Step[]) {
    const best = [0];
    for (const way of waysToTake(prices).slice(1)) {
      const one = way & -way;
      best[way] = best[way - one] + total(taken(prices, one));
      for (let heap = way; heap; heap = (heap - 1) & way) {
        const step = steps.find(([num]) => num === taken(prices, heap).length);
        if (step) best[way] = Math.min(best[way], best[way - heap] + step[1]);
      }
    }
    return best[best.length - 1];
  },

  buyXFreeY: (prices: number[], steps: Step[], isLadder: boolean) =>
    bestTaking(prices, (cheapest) => {
      const free = steps.map(([buy, get]) => {
        const sets = isLadder ? 0 : Math.floor(cheapest.length / (buy + get));
        const rest = cheapest.length - sets * (buy + get);
        return sets * get + Math.min(get, Math.max(0, rest - buy));
      });
      return total(cheapest.slice(0, Math.max(...free)));
    }),

  nthPiece: (prices: number[], steps: Step[], isLadder: boolean) =>
    bestTaking(prices, (cheapest) => {
      const rates = isLadder
        ? steps.filter(([num]) => num <= cheapest.length).map(([, rate]) => rate)
        : Array(Math.floor(cheapest.length / steps[0][0])).fill(steps[0][1]);
      rates.sort((a, b) => a - b);
      return total(rates.map((rate, index) => (cheapest[index] * (10 - rate)) / 10));
    }),
};
