/*
 * Turns a filter item into the route and params of the page where its value is picked, and
 * translates what that page calls back with into one common answer. The switch on the filter type
 * decides the page. Each page hands over entries of its own shape, and `one` and `several` reduce
 * these to a key with a name, or to an undefined result. Nothing here navigates or keeps state:
 * the callbacks run `answer` whenever the page calls them.
 */
import { t } from '../../core/texts/i18n';
import { FilterType } from './FilterType';
import type { SlideFilterChoice, SlideFilterItem } from './SlideFilterItem';

interface Page {
  route: string;
  params: Record<string, unknown>;
}

/** What the page leaves out stays as it was. */
type Answer = (choice: SlideFilterChoice) => void;

interface Option {
  key: string | number;
  title: string;
}

interface GoodsClass {
  id?: string | number;
  title?: string;
}

interface Label {
  id: string | number;
  labelName: string;
}

interface Code {
  codeValue: string | number;
  codeName: string;
}

interface Spu {
  tenantSpuId: string | number;
  name: string;
  code: string;
}

/** How pages name the choice of everything. */
const ALL = -1;

type Key = string | number | undefined;

/**
 * Compares as text, so -1 and '-1' both mean everything and count as no choice. A key of 0 or ''
 * passes, which is why the goods class callbacks turn such ids into undefined first.
 */
const isChoice = (key: Key) => key !== undefined && String(key) !== String(ALL);

/**
 * Spells out `result: undefined` instead of returning an empty object, because a field that is
 * left out keeps its old value. So `one('-1')` clears the filter, and `one(12, 'Tops')` gives the
 * key 12 with the name Tops.
 */
const one = (key: Key, name = ''): SlideFilterChoice =>
  isChoice(key) ? { result: { key: key as string | number, name } } : { result: undefined };

/**
 * Folds a list into a single choice. Codes 3 'Red' and 5 'Blue' with the separator ', ' become the
 * key '3,5' and the name 'Red, Blue'. A missing list, an empty one and one that holds only -1 all
 * clear the result.
 */
function several<Entry>(
  entries: readonly Entry[] | null | undefined,
  keyAndName: (entry: Entry) => [Key, string?],
  separator = ',',
): SlideFilterChoice {
  const chosen = (entries ?? []).map(keyAndName).filter(([key]) => isChoice(key));
  if (!chosen.length) return { result: undefined };
  // The keys are joined by a plain comma whatever `separator` is, since the goods class case
  // splits them at ',' again. Even a single key becomes text here.
  const key = chosen.map(([id]) => id).join();
  return { result: { key, name: chosen.map(([, name]) => name).join(separator) } };
}

/** The page on which the value of an item is chosen, and what its answer means. */
export function choicePage(item: SlideFilterItem, answer: Answer): Page {
  const { key, searchKey, title, options, enableMulti, selectItems, showNoItem } = item;
  switch (item.filterType) {
    case FilterType.GoodsClass:
      // With multiple choice the joined key is read back into numbers, so '3,5' opens the page
      // with 3 and 5 ticked. Without a result the page starts with -1 ticked.
      return {
        route: 'ClassSelectonScreen',
        params: enableMulti
          ? {
              onlySelect: true,
              supportMultiSelect: true,
              defaultSelectIds: item.result
                ? String(item.result.key).split(',').map(Number)
                : [ALL],
              onMultiSel: (classes?: GoodsClass[]) =>
                answer(several(classes, ({ id, title: name }) => [id || undefined, name])),
            }
          : {
              onlySelect: true,
              // This callback gets the name before the id. An id that is missing, 0 or '' clears
              // the filter.
              onSel: (showValue?: string, id?: string | number) =>
                answer(one(id || undefined, showValue)),
            },
      };
    case FilterType.CustomerType:
      return {
        route: 'CustomerSelection',
        params: {
          type: 'customer',
          hideAdd: true,
          nobodyTitle: t('all'),
          itemSelectedHandler: (customer?: { id: string | number; name: string } | null) =>
            answer(one(customer?.id, customer?.name)),
        },
      };
    case FilterType.CustomerLabelType:
      return {
        route: 'ChooseCustomerLabel',
        params: {
          customerLabelData: selectItems,
          // The labels are answered whole as well as joined, because the page takes the entries
          // themselves as `customerLabelData`, not their keys. A null list clears both.
          itemSelectedHandler: (labels?: Label[] | null) =>
            answer({
              ...several(labels, ({ id, labelName }) => [id, labelName]),
              selectItems: labels ?? [],
            }),
        },
      };
    case FilterType.ColorSize: {
      // Sizes and colours share one filter type, so the start of the key tells them apart:
      // whatever doesn't begin with 'size' opens the colour page. The route and the name of the
      // preselection param must follow the same test.
      const isSize = key.startsWith('size');
      return {
        route: isSize ? 'SizeScreen' : 'ColorScreen',
        params: {
          mode: 'choice',
          isFilter: true,
          [isSize ? 'hasSelectSizes' : 'hasSelectColors']: selectItems,
          selectCallBack: (codes?: Code[] | null) =>
            answer({
              ...several(codes, ({ codeValue, codeName }) => [codeValue, codeName], ', '),
              selectItems: codes ?? [],
            }),
        },
      };
    }
    case FilterType.Spu:
      return {
        route: 'CommonGoodsSelectionScreen',
        params: {
          singleSelection: true,
          selectedSpuIds: item.result ? [item.result.key] : [],
          onValueChanged(goods?: Spu[] | null) {
            const spu = goods?.[0];
            // Closing without goods answers an empty object, so the former choice stays, whereas
            // no customer or no class clears theirs.
            answer(
              spu ? { result: { key: spu.tenantSpuId, name: `${spu.name}, ${spu.code}` } } : {},
            );
          },
        },
      };
    default:
      return {
        route: 'SlideFilterChooseScreen',
        params: {
          key: searchKey ?? key,
          title,
          options,
          showNoItem,
          enableMulti,
          selected: selectItems,
          // Only the empty row has no name: "all shops" is a choice where the list begins with one.
          itemSelectedHandler: (option?: Option | null) =>
            answer({ result: option?.title ? { key: option.key, name: option.title } : undefined }),
          // Here -1 is dropped from the result and from `selectItems` alike, unlike in the single
          // choice above, where an option with a title counts whatever its key is.
          itemMultiSelectedHandler: (options?: Option[] | null) =>
            answer({
              ...several(options, (option) => [option.key, option.title]),
              selectItems: options?.filter((option) => isChoice(option.key)),
            }),
        },
      };
  }
}
