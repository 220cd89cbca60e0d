import { test } from 'vitest';
import { bringBack, cancel, collect, correct, recharge, sell } from '../../server/stories/deeds';
import { nextDay, planShop } from '../../server/stories/openStory';
import { as, type Name } from '../../server/stories/people';
import { setUsualRules } from '../../server/stories/usualRules';

const BILLS = 2000;
const MOST_MS = 60;
/** Where goods or money go back, the save first works out what goes along. */
const MOST_BACK_MS = 150;
const RUNS = 15;

const shirt = { shirt: 1 };
/** What a regular does again and again. */
const DEEDS: (() => unknown)[] = [
  () => recharge({ cash: 500 }),
  () => bringBack(sell({ goods: shirt })),
  () => sell({ goods: { dress: 1 }, pay: {} }),
  () => collect({ cash: 200 }),
  () => sell({ goods: { 'dress L': 1, dress: -1 } }),
  () => sell({ goods: { coat: 1 }, pay: { own: 400 } }),
  ...Array(14).fill(() => sell({ goods: { shirt: 1, belt: 1 } })),
];

let savedMs = 0;

/** Only the processor's time for the save itself, which others on the machine lengthen least. */
function timeSaves(who: Name) {
  const person = as(who);
  const { post } = person;
  person.post = (...asked) => {
    const begun = process.cpuUsage();
    const reply = post(...asked);
    const { user, system } = process.cpuUsage(begun);
    savedMs = (user + system) / 1000;
    return reply;
  };
}

const open = planShop({ prepare: setUsualRules });

test('a customer with thousands of bills', () => {
  open();
  for (let bill = 0; bill < BILLS; bill += 1) {
    if (bill % DEEDS.length === 0) nextDay();
    DEEDS[bill % DEEDS.length]();
  }
  timeSaves('the owner');
  timeSaves('Mei');
  const report = (what: string, save: () => unknown, most = MOST_MS) => {
    const times = Array.from({ length: RUNS }, () => {
      save();
      return savedMs;
    }).sort((a, b) => a - b);
    console.log(
      `${what.padEnd(26)} ${times[(RUNS - 1) / 2].toFixed(0).padStart(4)} ms   limit ${most} ms`,
    );
  };
  console.log(`A customer with ${BILLS} bills:`);
  report('a sale', () => sell({ goods: shirt }));
  report('on credit', () => sell({ goods: shirt, pay: {} }));
  report('paid with her own money', () => sell({ goods: shirt, pay: { own: 100 } }));
  report('back on its own page', () => bringBack(sell({ goods: shirt })), MOST_BACK_MS);
  report('back on a new bill', () => sell({ goods: { shirt: -1 } }), MOST_BACK_MS);
  report('another size', () => sell({ goods: { 'dress L': 1, dress: -1 } }), MOST_BACK_MS);
  report('a remark', () => correct(sell({ goods: shirt })));
  report('a sale is cancelled', () => cancel(sell({ goods: shirt })));
  report('a payment', () => collect({ cash: 100 }));
  report('a recharge', () => recharge({ cash: 100 }));
  report('money is paid out', () => recharge({ cash: -50 }), MOST_BACK_MS);
  report('another customer’s sale', () => sell({ goods: shirt, to: 'Cleo' }));
});
