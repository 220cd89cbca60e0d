import { FilterBarModel } from './FilterBarModel';

interface Option {
  key: string;
  title: string;
}

/** An item of the filter bar with one of a few choices; the first of them stands for no filter. */
export const optionFilter = (key: string, options: readonly Option[], chosen = options[0]) =>
  Object.assign(new FilterBarModel(), {
    key,
    type: 'one' as const,
    defaultKey: options[0].key,
    currentSelectedKey: chosen.key,
    displayName: chosen.title,
    dataSource: options.map((option) => ({ key: option.key, displayName: option.title })),
  });
