// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import type { ComponentProps, ReactElement } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { stores } from '../core/stores';
import { type TextKey, t, updateLanguage } from '../core/texts/i18n';
import { CustomerEditRow } from '../customer/edit/CustomerEditRow';
import { editorItems } from '../customer/edit/editorItems';
import { LevelCard } from '../customer/levels/LevelCard';
import { RuleItem } from '../marketing/activities/RuleItem';
import { RuleRow } from '../marketing/activities/RuleRow';
import { BatchEditView } from '../marketing/discounts/BatchEditView';
import { OverlayHost } from '../platform/overlay';
import { RoleParamsView } from '../staff/positions/RoleParamsView';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  // Both keyboard components become a plain ScrollView, which still draws its children.
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

// Set before anything is drawn, with only the fields these forms are given here: two decimals and
// a currency sign.
stores.commonStore = { priceScale: 2, curMoneyUnit: '€' } as typeof stores.commonStore;

/**
 * Each place below passes on here what it would keep, so one mock serves all of them.
 */
const taken = vi.fn();
const ignore = () => undefined;

// The language is shared by the whole module; put back here, it can't leak into the next case even
// when a test fails.
afterEach(async () => {
  cleanup();
  taken.mockClear();
  await updateLanguage('zh-Hans-CN');
});

const customerRow = editorItems.find(({ key }) => key === 'discount');

/** Where it is typed, the name of its field, and what is kept of it. */
const PLACES: [string, () => ReactElement, TextKey, unknown][] = [
  [
    'a level of members',
    () => {
      // Stands in for the store of levels and passes on only the discount, the one part that is
      // compared.
      const store = {
        change: (_level: object, { discount }: { discount: string }) => taken(discount),
      };
      const props: object = { store, level: { discount: '100' }, index: 0 };
      return <LevelCard {...(props as ComponentProps<typeof LevelCard>)} />;
    },
    'discount',
    '90',
  ],
  [
    'a customer',
    () => {
      const store = { propsData: new Map(), faultOf: ignore, watch: ignore };
      const item = { ...customerRow, enableEdit: true };
      const onType = (_item: object, text: string) => taken(text);
      const props: object = { store, item, onType };
      return <CustomerEditRow {...(props as ComponentProps<typeof CustomerEditRow>)} />;
    },
    'discount',
    '90',
  ],
  [
    'the most that a position may give',
    () => {
      // A position keeps a share of the price, '0.9', where a level and a customer keep '90' and
      // the goods the number 90.
      const set = (_code: string, share: string) => taken(share);
      const store = { roleParams: new Map(), isOffered: () => true, isOn: () => false, set };
      return <RoleParamsView store={store as never} />;
    },
    'paramMinDiscount',
    '0.9',
  ],
  [
    'goods for some days',
    () => <BatchEditView onValueChanged={({ execNum }) => taken(execNum)} />,
    'discount',
    90,
  ],
];

// Every place is drawn twice. In English '10' means ten percent off, in Chinese '90' means ninety
// percent is paid; both have to arrive as the same kept value.
test.each(
  PLACES.flatMap(([place, draw, title, kept]) => [
    ['10', 'en', place, draw, title, kept] as const,
    ['90', 'zh-Hans-CN', place, draw, title, kept] as const,
  ]),
)(
  '%s in %s is one and the same discount for %s',
  async (typed, language, _place, draw, title, kept) => {
    // Has to come before drawing, and before t(title) looks for the field by its translated label.
    await updateLanguage(language);
    render(
      <SafeAreaProvider>
        <OverlayHost />
        {draw()}
      </SafeAreaProvider>,
    );
    const input = screen.getByLabelText(t(title), { selector: 'input' });
    act(() => input.focus());
    fireEvent.change(input, { target: { value: typed } });
    act(() => input.blur());
    // Some places ask for a confirmation and some keep the value on blur. The query gives null
    // where there is no such button.
    const confirm = screen.queryByLabelText(t('confirm'));
    if (confirm) fireEvent.click(confirm);
    // Waits for a value that arrives late, and fails if blur and confirmation both hand one over.
    await vi.waitFor(() => expect(taken).toHaveBeenCalledExactlyOnceWith(kept));
  },
);

// The step keeps tenths: '10' in English, '90' in Japanese and both '90' and '9' in Chinese end as
// '9'.
test.each([
  ['10', 'en'],
  ['90', 'ja'],
  ['90', 'zh-Hans-CN'],
  ['9', 'zh-Hans-CN'],
])('%s in %s are nine tenths of the price in the step of an offer', async (typed, language) => {
  await updateLanguage(language);
  const item = new RuleItem({ num: '2', value: '' });
  // Passes the text straight to the item, so the conversion under test is the item's and the row's
  // own.
  const typeStep = (_item: RuleItem, field: 'value', text: string) => item.type(field, text);
  const store = { canEdit: true, typeStep, retypeStep: ignore, checkStep: ignore };
  const row: object = {
    store,
    item,
    words: ['', '', ''],
    isPart: true,
    canRemove: false,
    onLayout: ignore,
  };
  render(<RuleRow {...(row as ComponentProps<typeof RuleRow>)} />);
  fireEvent.change(screen.getByTestId('rule-value'), { target: { value: typed } });
  expect(item.value).toBe('9');
});
