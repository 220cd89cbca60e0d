/*
 * Remembers on the device what was last entered for a style and offers it to the next new one.
 * Some properties come back by themselves, others, like the colours and sizes, only where their
 * reuse switch is on and a check of reusedToday lets them through. Failed reads give a standard
 * value and failed writes are logged, so neither stops the editor.
 */
import { AppStorage } from '../../core/AppStorage';
import { StorageKeys } from '../../core/StorageKeys';
import { stores } from '../../core/stores';
import type { PropertyValue, RowValue } from './goodsProperties';
import { REUSABLE, REUSABLE_SPECS, reusedToday, specsInUse } from './reusedToday';

/** What a new style begins with, as it was set last on this device. */
const REMEMBERED: Record<string, string> = {
  enableColorSize: StorageKeys.GOODS_EDIT_IS_COLOR_SIZE_MODEL,
  isPublic: StorageKeys.IS_MULTIPLE_SHOP_ASYNC_GOOD,
  saleCycle: StorageKeys.GOODS_SALE_CYCLE,
  directInv: StorageKeys.IS_TO_BILL,
};

/** Until somebody says otherwise, clothes come in colours and sizes. */
const STANDARD: Record<string, RowValue> = { directInv: true, enableColorSize: true };

export type ReusedProperties = Partial<Record<string, PropertyValue>>;

/** The codes of its colours and sizes. */
type LastSpecs = Partial<Record<(typeof REUSABLE_SPECS)[number], number[]>>;

const readOr = <Value>(key: string, standard: Value) =>
  AppStorage.load<Value>({ key }).catch(() => standard);

const keep = (key: string, data: unknown) =>
  AppStorage.save({ key, data }).catch((error) => kzlog(`${key} isn't stored: ${error.message}`));

/** Classes and suppliers are those of one unit. */
const ofUnit = (name: string) => `${name}-${stores.commonStore.unitId}`;

export const goodsDefaults = {
  async load(): Promise<Record<string, PropertyValue>> {
    const remembered = Object.entries(REMEMBERED).map(async ([property, key]) => {
      // isPublic and saleCycle have no standard: when their read fails they are undefined here and
      // get dropped at the end.
      const value = await readOr(key, STANDARD[property]);
      return [property, { name: value, codeValue: value }] as const;
    });
    const [switches, last, ...defaults] = await Promise.all([
      goodsDefaults.reuseSwitches(),
      readOr<ReusedProperties>(ofUnit('goodsEditLast'), {}),
      ...remembered,
    ]);
    const reused = await Promise.all(
      REUSABLE.map(async (key) => {
        const value = switches[key] ? last[key] : undefined;
        return [key, value && (await reusedToday(key, value))] as const;
      }),
    );
    // Reused values come later and win where a key is in both. An undefined code is left out, but
    // false stays, so a switch that was turned off remains off for the next style.
    return Object.fromEntries(
      [...defaults, ...reused].flatMap(([key, value]) =>
        value?.codeValue === undefined ? [] : [[key, value]],
      ),
    );
  },

  /** The user has set it on a new style. */
  remember(property: string, value: unknown) {
    const key = REMEMBERED[property];
    // An emptied value is stored as '', so the next style begins with that and not with the
    // standard.
    if (key) keep(key, value ?? '');
  },

  rememberLast: (properties: ReusedProperties) => keep(ofUnit('goodsEditLast'), properties),

  rememberSpecs: (specs: LastSpecs) => keep(ofUnit('goodsEditLastSpecs'), specs),

  async loadSpecs(): Promise<LastSpecs> {
    const [switches, last] = await Promise.all([
      goodsDefaults.reuseSwitches(),
      readOr<LastSpecs>(ofUnit('goodsEditLastSpecs'), {}),
    ]);
    // Taken apart by position, so REUSABLE_SPECS has to name the colours first and the sizes
    // second.
    const [colorIds, sizeIds] = await Promise.all(
      REUSABLE_SPECS.map((key) => specsInUse(key, (switches[key] && last[key]) || [])),
    );
    return { colorIds, sizeIds };
  },

  reuseSwitches: () => readOr<Partial<Record<string, boolean>>>('goodsEditReuse', {}),

  setReuseSwitches: (switches: Partial<Record<string, boolean>>) =>
    keep('goodsEditReuse', switches),
};
