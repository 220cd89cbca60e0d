/*
 * Checks when the application's stack returns to an open route, when it opens another above it,
 * and which actions it ignores. Each test builds a stack with `testStack`, sends it actions and
 * compares the names, keys or parameters of the routes that remain, from bottom to top. The rules
 * for bills, records and forms depend on roles, so the tests of those enter them in the shared
 * `routeRegistry` before they navigate.
 */
import { CommonActions, StackActions } from '@react-navigation/native';
import { expect, test } from 'vitest';
import { NavigationUtl } from './NavigationUtl';
import { routeRegistry } from './routeRegistry';
import { testStack } from './testStack';

/**
 * The stack starts with the first name; the others are screens that it can open.
 */
const names = ['IndexTabScreen', 'Editor', 'Paying', 'Success', 'ModalScreen'];

/**
 * Leaves three routes open: `IndexTabScreen`, `Editor` at index 1 and `Paying` at index 2.
 */
function openSale() {
  const stack = testStack(names);
  stack.navigate('Editor', { isOrder: true });
  stack.navigate('Paying');
  return stack;
}

test('to navigate means to return to an open screen, which keeps its parameters', () => {
  const stack = openSale();
  const editor = stack.getState().routes[1];
  // Without parameters the router merges, so `isOrder: true` survives and the route equals the one
  // from before.
  stack.navigate('Editor');
  expect(stack.names()).toEqual(['IndexTabScreen', 'Editor']);
  expect(stack.getState().routes[1]).toEqual(editor);
  stack.navigate('Editor', { isOrder: false });
  // Parameters that are given replace the old ones, yet the key shows that it is still the same
  // route.
  expect(stack.getState().routes[1]).toMatchObject({ key: editor.key, params: { isOrder: false } });
});

test('a sheet opens above its screen, also when another one is open beneath', () => {
  const stack = openSale();
  stack.navigate('ModalScreen');
  stack.push('Success');
  // `ModalScreen` is one of the router's `hosts`: without a key it is pushed even if one is open.
  stack.navigate('ModalScreen');
  expect(stack.names().slice(-3)).toEqual(['ModalScreen', 'Success', 'ModalScreen']);
});

test('a web page opens above another one, and only a page with a key is used again', () => {
  const stack = testStack(['IndexTabScreen', 'WebScreen', 'Editor']);
  stack.navigate('WebScreen', { url: 'wallet', key: 'certification' });
  const wallet = stack.getState().routes[1].key;
  stack.navigate('Editor');
  stack.navigate('WebScreen', { url: 'help' });
  stack.navigate('WebScreen', { url: 'more help' });
  expect(stack.names()).toEqual([
    'IndexTabScreen',
    'WebScreen',
    'Editor',
    'WebScreen',
    'WebScreen',
  ]);
  // The key `certification` finds the page at index 1. The three routes above it close, and it
  // gets the new address while its route key stays.
  stack.navigate('WebScreen', { url: 'apply', key: 'certification' });
  expect(stack.getState().routes.slice(1)).toEqual([
    expect.objectContaining({ key: wallet, params: { url: 'apply', key: 'certification' } }),
  ]);
});

test('an entrance closes everything else, and pages above it lead back to it', () => {
  const stack = testStack(['LaunchScreen', 'AuthStack', 'DrawerScreen', 'Agreement'], {
    entrances: ['LaunchScreen', 'AuthStack', 'DrawerScreen'],
  });
  stack.navigate('Agreement');
  expect(stack.names()).toEqual(['LaunchScreen', 'Agreement']);
  stack.navigate('LaunchScreen');
  // The entrance first opens above `LaunchScreen`; then the router keeps that top route alone,
  // with index 0.
  stack.navigate('AuthStack');
  expect(stack.names()).toEqual(['AuthStack']);
  const login = stack.getState();
  stack.navigate('AuthStack');
  // An entrance that is already open is returned to and doesn't begin anew, so its route key is
  // unchanged.
  expect(stack.getState().routes[0].key).toBe(login.routes[0].key);
});

test.each([
  ['Editor', ['IndexTabScreen', 'Editor']],
  ['PurchaseOrderDetailsScreen', ['IndexTabScreen']],
])('the end of a bill leads back to %s if it is open, else home', (name, expected) => {
  const stack = openSale();
  stack.push('Success');
  // `Editor` lies at index 1, so `Paying` and `Success` close. The other name isn't in this stack,
  // which leaves only the first route.
  NavigationUtl.goBackTo(name, stack);
  expect(stack.names()).toEqual(expected);
});

test('a page that was closed while it saved takes no other one with it', () => {
  const stack = openSale();
  const source = stack.getState().routes[2].key;
  // `source` names the page that asks to leave, which need not be the one in front.
  const goBack = () => stack.dispatch({ ...CommonActions.goBack(), source });
  goBack();
  stack.push('Success');
  // `Paying` is gone since the first call, so its key is found nowhere and the state stays as it
  // is. The same holds for the `replace` that follows.
  goBack();
  stack.dispatch({ ...StackActions.replace('ModalScreen'), source });
  expect(stack.names()).toEqual(['IndexTabScreen', 'Editor', 'Success']);
  // The drawer around the stack closes what is in front.
  stack.dispatch({ ...CommonActions.goBack(), source: 'DrawerScreen-1' });
  // `DrawerScreen` is no route of this stack, so `leavesTooLate` lets the action pass and
  // `Success` closes.
  expect(stack.names()).toEqual(['IndexTabScreen', 'Editor']);
});

test('an open bill isn’t left for a page that lies beneath it, unless that is home', () => {
  Object.assign(routeRegistry, { Home: { role: 'home_root' }, Bill: { role: 'bill_editor' } });
  const stack = testStack(['Home', 'Search', 'Bill']);
  // The third call finds `Search` only beneath the bill and opens it anew. The fourth finds that
  // new one on top and returns to it, so no third copy appears.
  for (const name of ['Search', 'Bill', 'Search', 'Search']) stack.navigate(name);
  expect(stack.names()).toEqual(['Home', 'Search', 'Bill', 'Search']);
  // Home lies beneath the bill too, but its role `home_root` is exempt, so everything above it
  // closes.
  stack.navigate('Home');
  expect(stack.names()).toEqual(['Home']);
});

test('the page of one record isn’t returned to for another one', () => {
  Object.assign(routeRegistry, { Sale: { role: 'business_detail' } });
  const stack = testStack(['Home', 'Sale', 'Customer']);
  stack.navigate('Sale', { billId: 7 });
  stack.navigate('Customer');
  // `billId 8` differs from `billId 7`, so a second page opens. `isToCorrect` has no part in this,
  // since neither its name nor its value gives an id.
  stack.navigate('Sale', { billId: 8, isToCorrect: true });
  expect(stack.names()).toEqual(['Home', 'Sale', 'Customer', 'Sale']);
  stack.navigate('Customer');
  // Ids are compared as text, so `'7'` and `7` are one record. The page for bill 8 already closed
  // on the return to `Customer`.
  stack.navigate('Sale', { billId: '7', isToCorrect: true });
  expect(stack.names()).toEqual(['Home', 'Sale']);
  // No id at all differs from `billId 7`, so a new sale opens above the open one.
  stack.navigate('Sale', { isNew: true });
  expect(stack.names()).toEqual(['Home', 'Sale', 'Sale']);
  stack.navigate('Sale', { customer: { id: 1 } });
  stack.navigate('Sale', { customer: { id: 2 } });
  // Only the customer's id counts, so the added name doesn't open a fifth sale.
  stack.navigate('Sale', { customer: { id: 2, name: 'Ben' } });
  expect(stack.names()).toEqual(['Home', 'Sale', 'Sale', 'Sale', 'Sale']);
});

test('a form that was begun is no form for somebody else, and two quick taps open one', () => {
  Object.assign(routeRegistry, {
    Customer: { role: 'business_detail' },
    Recharge: { role: 'plain_editor' },
  });
  const stack = testStack(['Home', 'Customer', 'Recharge']);
  // For each customer the second `Recharge` finds the form on top and returns to it. For customer
  // 2 the first form lies beneath another page, so a new one opens.
  for (const id of [1, 2]) {
    stack.navigate('Customer', { id });
    stack.navigate('Recharge', { customer: { id } });
    stack.navigate('Recharge', { customer: { id } });
  }
  expect(stack.names().slice(1)).toEqual(['Customer', 'Recharge', 'Customer', 'Recharge']);
  // The form begun for customer 1 still has its own parameters.
  expect(stack.getState().routes[2].params).toEqual({ customer: { id: 1 } });
});
