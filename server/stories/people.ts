import { logIn } from '../testShop';

export type Person = ReturnType<typeof logIn>;

/** The shop of the stories, and the other one of the same owner. */
export const [HERE, THERE] = [11, 12];

const ACCOUNTS = {
  'the owner': '13800000001',
  Mei: '13800000002',
  Tom: '13800000003',
  'the storekeeper': '13800000009',
  'the wholesaler': '13800000051',
  'the head office': '13800000041',
};
export type Name = keyof typeof ACCOUNTS;

/** Who sells, by his number. */
export const SELLERS = { Mei: 102, Tom: 103 };

export type People = Map<string, Person>;

let people: People = new Map();

/** Each shop knows those who logged in there. */
export function setPeople(known: People) {
  people = known;
}

/** Everybody is logged in once, and stays so in each copy of the shop. */
export function as(name: Name, shopId = HERE): Person {
  const key = `${name} ${shopId}`;
  const known = people.get(key);
  if (known) return known;
  const person = logIn(ACCOUNTS[name]);
  if (shopId !== HERE) person.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId });
  people.set(key, person);
  return person;
}

export const ask: Person['ask'] = (method, form) => as('the owner').ask(method, form);
