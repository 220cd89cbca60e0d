/*
 * Turns the entries of a new style into a draft and puts a draft back into the editor. Reading
 * gives nothing while there is neither a change nor a value in hand. Putting back runs with the
 * price listeners off and ends with saving.resume().
 */
import { runInAction } from 'mobx';
import { FormDraft } from '../../core/saving/FormDraft';
import type { GoodsEditStore } from './GoodsEditStore';

function propertiesOf({ properties, inHand }: GoodsEditStore) {
  if (!inHand) return [...properties];
  // The value in hand replaces the stored one: with name at 'Shi' and inHand ['name', 'Shirt'],
  // the draft gets 'Shirt'. An empty one takes the property out of the draft.
  const [key, codeValue] = inHand;
  const others = [...properties].filter(([other]) => other !== key);
  const isEmpty = codeValue === undefined || codeValue === '';
  return isEmpty ? others : [...others, [key, { name: codeValue, codeValue }] as const];
}

const typedIn = (store: GoodsEditStore) => ({
  colors: store.colors,
  sizes: store.sizes,
  skuInvWarnings: store.skuInvWarnings,
  properties: propertiesOf(store),
  barCodes: [...store.barCodes],
  storages: [...store.storages],
  stashPrices: [...store.stashPrices],
  pictures: store.pictures.form,
});

function goOnWith(store: GoodsEditStore, typed: ReturnType<typeof typedIn>) {
  // The prices were worked out already, and some of them written over.
  store.prices.removePriceChangeObs();
  // In one action, so that observers react to the whole draft and not to half of it. The price
  // listeners come back after it has ended.
  runInAction(() => {
    const { colors, sizes, skuInvWarnings } = typed;
    Object.assign(store, { colors, sizes, skuInvWarnings });
    store.properties.replace(typed.properties);
    store.barCodes.replace(typed.barCodes);
    store.storages.replace(typed.storages);
    store.stashPrices.replace(typed.stashPrices);
    store.pictures.load(typed.pictures);
  });
  store.prices.addPriceChangeObs();
  return store.saving.resume();
}

/** A new style as it is typed; one that is there already has none. */
export const goodsDraft = (store: GoodsEditStore) =>
  new FormDraft<ReturnType<typeof typedIn>>(() => 'goods', {
    read: () =>
      store.type === 'add' && (store.hasChanges || store.inHand) ? typedIn(store) : undefined,
    write: (typed) => goOnWith(store, typed),
  });
