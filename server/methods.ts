import activity from './methods/activity';
import config from './methods/config';
import finance from './methods/finance';
import login from './methods/login';
import prices from './methods/prices';
import sale from './methods/sale';
import sync from './methods/sync';
import type { Handler } from './session';

// Every file of `methods/` has a line here.
const areas = { activity, config, finance, login, prices, sale, sync };

export const methods: Record<string, Handler> = {};
for (const [area, own] of Object.entries<Record<string, Handler>>(areas)) {
  for (const [name, handler] of Object.entries(own)) {
    if (name in methods) throw new Error(`${name} is defined twice, also in methods/${area}.ts`);
    methods[name] = handler;
  }
}
