import { parseArgs } from 'node:util';
import { exportApp } from './exportWeb.mjs';
import { installPackages } from './install.mjs';

const { values } = parseArgs({
  options: {
    reset: { type: 'boolean' },
    port: { type: 'string', default: process.env.PORT ?? '4000' },
    // For other devices of the network.
    open: { type: 'boolean' },
  },
});

installPackages();
exportApp();

const { openShop } = await import('./openShop.mjs');
await openShop({ ...values, isOpen: values.open, staticDir: 'dist' });
