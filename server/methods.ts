import config from './methods/config';
import finance from './methods/finance';
import login from './methods/login';
import prices from './methods/prices';
import sync from './methods/sync';
import type { Handler } from './session';

// Every file of `methods/` has a line here.
const areas = { config, finance, login, prices, sync };

export const methods: Record<string, Handler> = {};
for (const [area, own] of Object.entries<Record<string, Handler>>(areas)) {
  for (const [name, handler] of Object.entries(own)) {
    if (name in methods) throw new Error(`${name} is defined twice, also in methods/${area}.ts`);
    methods[name] = handler;
  }
}
