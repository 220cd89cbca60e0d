import { describe } from 'vitest';
import { collect, recharge, sell, settle } from './deeds';
import { nextDay, planShop } from './openStory';
import { storiesIn, type Words } from './story';

/** Where the pieces are follows from what was sold. */
const ignored = /^(stock of|worth|cost of|taken|left)/;

describe('a shop without rules for gifts', () => {
  const words: Words = {
    paid: (money) => `drawer ${money}, goods ${money}`,
    goods: (money) =>
      `points ${money}, level ${money < 500 ? 0 : 1}, performance of Mei ${money}, sales ${money}, profit ${money / 2}`,
  };
  const story = storiesIn(planShop(), { words, ignored });

  story(
    'A coat, 100 in cash and 300 by card',
    () => sell({ goods: { coat: 1 }, pay: { cash: 100, card: 300 } }),
    'drawer 100, card 300, goods 400',
  );
  story(
    'A coat and a belt; 5 are wiped off',
    () => sell({ goods: { coat: 1, belt: 1 }, wipedOff: 5 }),
    'paid 445, profit 220',
  );
  story(
    'Two sellers share the sale of a coat',
    () => sell({ goods: { coat: 1 }, sellers: ['Mei', 'Tom'] }),
    'paid 400, performance of Mei 200, performance of Tom 200',
  );
  story(
    'A coat, 100 paid; next day the rest by "Collect"',
    () => {
      sell({ goods: { coat: 1 }, pay: { cash: 100 } });
      nextDay();
      collect({ pay: { cash: 300 } });
    },
    'paid 400, sales today 0',
  );
  story(
    'A dress, then a coat on credit; 500 are paid by "Collect"',
    () => {
      sell({ goods: { dress: 1 }, pay: {} });
      sell({ goods: { coat: 1 }, pay: {} });
      collect({ pay: { cash: 500 } });
    },
    'drawer 500, balance -100, goods 600, unpaid for coat 100, points 500 or 600',
  );
  story(
    'A dress on credit; next day a shirt, and both are paid with it',
    () => {
      sell({ goods: { dress: 1 }, pay: {} });
      nextDay();
      settle({ goods: { shirt: 1 } });
    },
    'paid 300, sales today 100',
  );
  story(
    'A coat comes back next day for cash, on a new bill',
    () => {
      sell({ goods: { coat: 1 } });
      nextDay();
      sell({ goods: { coat: -1 } });
    },
    'sales today -400',
  );
  story.fails(
    'A coat comes back and is left as credit; next day a dress from it',
    () => {
      sell({ goods: { coat: 1 } });
      sell({ goods: { coat: -1 }, pay: {} });
      nextDay();
      sell({ goods: { dress: 1 }, pay: { own: 200 } });
    },
    'drawer 400, balance 200, goods 200',
  );
  story(
    'A coat for a dress; the rest is left as credit',
    () => {
      sell({ goods: { coat: 1 } });
      sell({ goods: { coat: -1, dress: 1 }, pay: {} });
    },
    'drawer 400, balance 200, goods 200',
  );
  story(
    '1,000 are recharged; a coat from it',
    () => {
      recharge({ pay: { cash: 1000 } });
      sell({ goods: { coat: 1 }, pay: { own: 400 } });
    },
    'drawer 1000, balance 600, goods 400, performance of Mei 0',
  );
  story(
    'A dress and a shirt on credit; 500 are recharged',
    () => {
      sell({ goods: { dress: 1, shirt: 1 }, pay: {} });
      recharge({ pay: { cash: 500 } });
    },
    'drawer 500, balance 200, goods 300',
  );
});
