// @vitest-environment jsdom
import { openStories, paid } from './openTill';

const story = openStories();

// --- At the till

story(
  'a cashier sells a shirt to somebody without a name',
  async (till) => {
    await till.logIn('cashier');
    await till.scan('shirt');
    await till.pay();
  },
  paid(100, { shirt: 1 }),
);

story(
  'a cashier names Anna, then scans her shirt',
  async (till) => {
    await till.logIn('cashier');
    await till.name('Anna');
    await till.scan('shirt');
    await till.pay();
  },
  paid(90, { shirt: 1 }),
);

story(
  'a cashier scans a shirt, then names Anna',
  async (till) => {
    await till.logIn('cashier');
    await till.scan('shirt');
    await till.name('Anna');
    await till.pay();
  },
  paid(90, { shirt: 1 }),
  { asked: 1 },
);

story(
  'a trainee scans a shirt, then names Ben',
  async (till) => {
    await till.logIn('trainee');
    await till.scan('shirt');
    await till.name('Ben');
    await till.pay();
  },
  paid(100, { shirt: 1 }),
);

story(
  'a cashier takes 5 off two shirts and a belt',
  async (till) => {
    await till.logIn('cashier');
    await till.scan('shirt', { num: 2 });
    await till.scan('belt');
    await till.pay({ off: 5 });
  },
  paid(245, { shirt: 2, belt: 1 }),
);

story(
  'a cashier puts Anna’s shirt aside, and takes it up again',
  async (till) => {
    await till.logIn('cashier');
    await till.name('Anna');
    await till.scan('shirt');
    await till.putAside();
    await till.takeUp();
    await till.pay();
  },
  paid(90, { shirt: 1 }),
);
