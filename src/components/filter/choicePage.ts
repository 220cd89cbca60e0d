import { FilterType } from './FilterType';
import type { PickedResult, SlideFilterItem } from './SlideFilterItem';

interface Page {
  route: string;
  params: Record<string, unknown>;
}

/** Without a result the item stays as it was. */
type Answer = (result?: PickedResult, chosen?: unknown[]) => void;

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

const joined = (values: unknown[]) => values.join(',');

/** The page on which the value of an item is chosen, and what its answer means. */
export function choicePage(item: SlideFilterItem, answer: Answer): Page {
  const { key, searchKey, title, datas, enableMutil, result, selectItems } = item;
  switch (item.filterType) {
    case FilterType.GoodsClass:
      return {
        route: 'ClassSelectonScreen',
        params: enableMutil
          ? {
              onlySelect: true,
              supportMultiSelect: true,
              defaultSelectIds: result?.key ? String(result.key).split(',').map(Number) : [-1],
              onMultiSel: (classes?: GoodsClass[]) => {
                const chosen = classes ?? [{}];
                answer({
                  key: joined(chosen.map(({ id }) => id ?? -1)),
                  name: joined(chosen.map((entry) => entry.title ?? '')),
                });
              },
            }
          : {
              onlySelect: true,
              onSel: (showValue?: string, id?: string | number) =>
                answer({ key: id || -1, name: showValue ?? '' }),
            },
      };
    case FilterType.CustomerType:
      return {
        route: 'CustomerSelection',
        params: {
          type: 'customer',
          itemSelectedHandler: (customer?: { id: string | number; name: string } | null) =>
            answer({ key: customer?.id ?? -1, name: customer?.name ?? '' }),
        },
      };
    case FilterType.CustomerLabelType:
      return {
        route: 'ChooseCustomerLabel',
        params: {
          customerLabelData: selectItems,
          itemSelectedHandler: (labels?: Label[] | null) => {
            const chosen = labels ?? [];
            answer(
              {
                key: joined(chosen.map(({ id }) => id)),
                name: joined(chosen.map(({ labelName }) => labelName)),
              },
              chosen,
            );
          },
        },
      };
    case FilterType.ColorSize: {
      const isSize = key.startsWith('size');
      return {
        route: isSize ? 'SizeScreen' : 'ColorScreen',
        params: {
          mode: 'choice',
          [isSize ? 'hasSelectSizes' : 'hasSelectColors']: selectItems,
          selectCallBack(codes?: Code[] | null) {
            const chosen = codes ?? [];
            answer(
              {
                key: joined(chosen.map(({ codeValue }) => codeValue)),
                name: chosen.map(({ codeName }) => codeName).join(', '),
              },
              chosen,
            );
          },
        },
      };
    }
    case FilterType.Spu:
      return {
        route: 'CommonGoodsSelectionScreen',
        params: {
          singleSelection: true,
          selectedSpuIds: result?.key ? [result.key] : [],
          onValueChanged(goods?: Spu[] | null) {
            const spu = goods?.[0];
            answer(spu && { key: spu.tenantSpuId, name: `${spu.name}, ${spu.code}` });
          },
        },
      };
    default:
      return {
        route: 'SlideFilterChooseScreen',
        params: {
          key: searchKey ?? key,
          title,
          datas,
          enableMutil,
          itemSelectedHandler: (option?: Option | null) =>
            answer({ key: option?.key ?? -1, name: option?.title ?? '' }),
          itemMutlSelectedHandler(options?: Option[] | null) {
            const chosen = options ?? [];
            answer({
              key: chosen.length ? joined(chosen.map((option) => option.key)) : -1,
              name: joined(chosen.map((option) => option.title)),
            });
          },
        },
      };
  }
}
