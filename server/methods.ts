import activity from './methods/activity';
import card from './methods/card';
import config from './methods/config';
import finance from './methods/finance';
import goods from './methods/goods';
import home from './methods/home';
import login from './methods/login';
import market from './methods/market';
import money from './methods/money';
import order from './methods/order';
import party from './methods/party';
import pay from './methods/pay';
import payNotice from './methods/payNotice';
import prices from './methods/prices';
import print from './methods/print';
import sale from './methods/sale';
import settle from './methods/settle';
import shops from './methods/shops';
import sms from './methods/sms';
import staff from './methods/staff';
import stock from './methods/stock';
import sync from './methods/sync';
import type { Handler } from './session';

// Every file of `methods/` has a line here.
const areas = {
  activity,
  card,
  config,
  finance,
  goods,
  home,
  login,
  market,
  money,
  order,
  party,
  pay,
  payNotice,
  prices,
  print,
  sale,
  settle,
  shops,
  sms,
  staff,
  stock,
  sync,
};

export const methods: Record<string, Handler> = {};
for (const [area, own] of Object.entries<Record<string, Handler>>(areas)) {
  for (const [name, handler] of Object.entries(own)) {
    if (name in methods) throw new Error(`${name} is defined twice, also in methods/${area}.ts`);
    methods[name] = handler;
  }
}
