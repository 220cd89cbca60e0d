import { existsSync } from 'node:fs';
import { agreesToReset } from './agreesToReset.mjs';
import { askForShop } from './askForShop.mjs';
import { exportApp } from './exportWeb.mjs';
import { installPackages } from './install.mjs';
import { openShop, SHOP_FILE } from './openShop.mjs';
import { readOptions } from './readOptions.mjs';

const HELP = `npm start -- [options]

  --port 4001      another port than 4000
  --reset          begin again with a new demonstration shop: what was saved is gone
  --language en    what a new shop speaks, zh or en; this computer's language without it
  --empty          a shop of your own in place of the demonstration: it asks for its name,
                   its owner's number, its language and currency, or takes them from
                   --name, --phone, --language and --currency
  --add-shop NAME  another shop beside those that are there
  --open           let other devices of the network in`;

const { values } = readOptions(HELP, {
  options: {
    reset: { type: 'boolean' },
    port: { type: 'string', default: process.env.PORT ?? '4000' },
    open: { type: 'boolean' },
    language: { type: 'string' },
    empty: { type: 'boolean' },
    name: { type: 'string' },
    phone: { type: 'string' },
    currency: { type: 'string' },
    'add-shop': { type: 'string' },
  },
});

if (values.empty && !values.reset && existsSync(SHOP_FILE)) {
  console.error(
    'There is a shop already. To delete it with all that it saved, and begin an empty one: npm start -- --empty --reset',
  );
  process.exit(1);
}
const addedShop = values['add-shop']?.trim();
if (values['add-shop'] !== undefined && (!addedShop || !existsSync(SHOP_FILE))) {
  console.error('--add-shop takes a name, and adds to a shop that is there: begin with that one.');
  process.exit(1);
}
if (values.reset && !(await agreesToReset(SHOP_FILE))) process.exit(1);
const own = values.empty && (await askForShop(values));

installPackages();
exportApp();

await openShop({ ...values, own, addedShop, isOpen: values.open, staticDir: 'dist' });
if (addedShop) console.log(`  "${addedShop}" is open: you find it under "Switch shop".`);
