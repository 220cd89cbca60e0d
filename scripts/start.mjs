import { parseArgs } from 'node:util';
import { exportApp } from './exportWeb.mjs';
import { installPackages } from './install.mjs';

const { values } = parseArgs({
  options: {
    reset: { type: 'boolean' },
    port: { type: 'string', default: process.env.PORT ?? '4000' },
    // For other devices of the network.
    open: { type: 'boolean' },
    // zh or en: what a new demonstration shop speaks. The system's language decides without it.
    language: { type: 'string' },
  },
});

installPackages();
exportApp();

const { openShop } = await import('./openShop.mjs');
await openShop({ ...values, isOpen: values.open, staticDir: 'dist' });
