import { parseArgs } from 'node:util';
import { askForShop } from './askForShop.mjs';
import { exportApp } from './exportWeb.mjs';
import { installPackages } from './install.mjs';

const HELP = `npm start -- [options]

  --port 4001      another port than 4000
  --reset          begin again with a new demonstration shop
  --language en    what a new shop speaks, zh or en; this computer's language without it
  --empty          a shop of your own in place of the demonstration: it asks for its name,
                   its owner's number, its language and currency, or takes them from
                   --name, --phone, --language and --currency
  --open           let other devices of the network in`;

function readOptions() {
  try {
    return parseArgs({
      options: {
        help: { type: 'boolean', short: 'h' },
        reset: { type: 'boolean' },
        port: { type: 'string', default: process.env.PORT ?? '4000' },
        open: { type: 'boolean' },
        language: { type: 'string' },
        empty: { type: 'boolean' },
        name: { type: 'string' },
        phone: { type: 'string' },
        currency: { type: 'string' },
      },
    }).values;
  } catch (error) {
    console.error(`${error.message}\n`);
    process.exitCode = 1;
    return { help: true };
  }
}

const values = readOptions();
if (values.help) {
  console.log(HELP);
  process.exit();
}

const own = values.empty && (await askForShop(values));

installPackages();
exportApp();

const { openShop } = await import('./openShop.mjs');
await openShop({ ...values, own, isOpen: values.open, staticDir: 'dist' });
