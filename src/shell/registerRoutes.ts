/*
 * Loading this module copies the route tables of the areas into the shared `routeRegistry`; it
 * exports nothing, so it is imported for that effect alone. The names of all tables end up in one
 * flat namespace. A name that is already there stops the loading with an error, where a plain
 * merge would let the later area silently replace the earlier one.
 */
import ai from '../ai/routes';
import bill from '../bill/routes';
import chain from '../chain/routes';
import components from '../components/routes';
import customer from '../customer/routes';
import devices from '../devices/routes';
import onlinePay from '../finance/onlinePay/routes';
import finance from '../finance/routes';
import wallet from '../finance/wallet/routes';
import getGoods from '../getGoods/routes';
import goods from '../goods/routes';
import home from '../home/routes';
import login from '../login/routes';
import marketing from '../marketing/routes';
import message from '../message/routes';
import { type RouteTable, routeRegistry } from '../navigation/routeRegistry';
import orders from '../orders/routes';
import print from '../print/routes';
import purchase from '../purchase/routes';
import settings from '../settings/routes';
import staff from '../staff/routes';
import statistics from '../statistics/routes';
import stickers from '../stickers/routes';
import stock from '../stock/routes';

/** The route table of each area. */
const tables: RouteTable[] = [
  ai,
  bill,
  chain,
  components,
  customer,
  devices,
  finance,
  getGoods,
  goods,
  home,
  login,
  marketing,
  message,
  onlinePay,
  orders,
  print,
  purchase,
  settings,
  staff,
  wallet,
  statistics,
  stickers,
  stock,
];

for (const [name, entry] of tables.flatMap((table) => Object.entries(table))) {
  // Entries copied before the clash stay registered, as the error comes in the middle of the loop.
  if (routeRegistry[name]) throw new Error(`Two areas have a route "${name}"`);
  routeRegistry[name] = entry;
}
