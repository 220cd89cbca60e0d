// @vitest-environment jsdom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { observable, runInAction } from 'mobx';
import { type ReactNode, useEffect, useState } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { RangeView } from '../ai/marketing/RangeView';
import { PriceEntry } from '../bill/lineCard/PriceEntry';
import { PricePad } from '../bill/lineCard/PricePad';
import { ScoreRedeemFields } from '../bill/paying/points/ScoreRedeemFields';
import { PadField } from '../bill/paying/sheet/PadField';
import { FilterType } from '../components/filter/FilterType';
import { SlideFilterComponent } from '../components/filter/SlideFilterComponent';
import { AmountField } from '../components/form/AmountField';
import { FormEditorCell } from '../components/form/FormEditorCell';
import { NumberField } from '../components/form/NumberField';
import { Alert } from '../components/popup/Alert';
import { showCustomDoubleLineDlg } from '../components/popup/InputDoubleLineDlg';
import { PopupHost } from '../components/popup/PopupHost';
import { PromptInputDialog } from '../components/popup/PromptInputDialog';
import { Toast } from '../components/popup/Toast';
import { defaultUnit } from '../core/defaultUnit';
import { stores } from '../core/stores';
import { countText } from '../core/texts/figureText';
import { updateLanguage } from '../core/texts/i18n';
import { ConditionRow } from '../customer/operations/ConditionRow';
import { CustomCrowdStore } from '../customer/operations/CustomCrowdStore';
import { MonthsEditor } from '../customer/points/MonthsEditor';
import { GoodsEditRow, type GoodsEditRowProps } from '../goods/editor/GoodsEditRow';
import { PriceRulePreviewCard } from '../goods/prices/rules/PriceRulePreviewCard';
import { RuleItem } from '../marketing/activities/RuleItem';
import { RuleRow } from '../marketing/activities/RuleRow';
import {
  RebateRulesStoreProvider,
  useRebateRulesStore,
} from '../marketing/rebates/RebateRulesStoreProvider';
import { StepField } from '../marketing/rebates/StepField';
import { WholeNumberField } from '../marketing/referral/WholeNumberField';
import { OverlayHost } from '../platform/overlay';
import { PageSizeDialog } from '../print/labels/PageSizeDialog';
import { GoalInput } from '../settings/performance/GoalInput';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  // A plain ScrollView takes the place of both keyboard components, so their children are still
  // drawn.
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

/**
 * A fixed size for SafeAreaProvider, which otherwise holds its children back until it has measured
 * the screen.
 */
const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};
const ignore = () => undefined;

/** Draws a field, at first with the number 10, and tells what it should have next. */
type Draw = (value: string, change: (value: string | number) => void) => ReactNode;

/**
 * Plays the parent that owns the value. It is kept as a text, and the fields that want a number
 * turn it into one with a plus sign.
 */
function Page({ draw }: { draw: Draw }) {
  const [value, setValue] = useState('10');
  return draw(value, (next) => setValue(String(next)));
}

function Opened({ open }: { open: () => unknown }) {
  // The popup is opened from an effect, after the hosts around it are drawn. `void` drops what
  // open returns, since React would take it for a cleanup. The draws that use this leave `change`
  // alone, so Page isn't drawn again and the popup opens once.
  useEffect(() => void open(), [open]);
  return null;
}

function Filter({ keyboardType }: { keyboardType: 'numeric' | 'number-pad' }) {
  const [panel] = useState(() => {
    // The keyboard decides the kind of filter: 'number-pad' gives a single field holding 10,
    // 'numeric' a range whose lower end is 10.
    const days = keyboardType === 'number-pad';
    const item = days
      ? { filterType: FilterType.InputType, result: '10' }
      : { filterType: FilterType.RangeInput, result: { min: '10' } };
    const dataSource = [{ key: 'a', title: '', keyboardType, ...item }] as never;
    return new SlideFilterComponent({
      dataSource,
      navigation: { navigate: ignore, goBack: ignore },
    });
  });
  return panel.renderSlider();
}

function ActivityStep() {
  // Keeps its number in an item of its own instead of in Page, and the item stays the same one
  // across renders.
  const [item] = useState(() => new RuleItem({ num: '10', value: '' }));
  const typeStep = (_item: RuleItem, field: 'num', text: string) => item.type(field, text);
  const store = { canEdit: true, typeStep, retypeStep: ignore, checkStep: ignore } as never;
  return <RuleRow {...{ store, item }} words={['', '', '']} canRemove />;
}

function CrowdRange() {
  const [condition] = useState(() =>
    observable({ selected: true, mayBeNegative: false, valueType: 'decimal', var: { min: '10' } }),
  );
  const [store] = useState(() => new CustomCrowdStore());
  return <ConditionRow store={store} condition={condition as never} />;
}

function RebateStep() {
  const { rebateMoneyStore } = useRebateRulesStore();
  // The initialiser of useState runs once, during the first render, so the rule is there before
  // StepField reads its first step. An effect would come too late for that.
  useState(() =>
    runInAction(() => {
      rebateMoneyStore.rule = { execVal: { execOther: [{ num: '10', value: '' }] } } as never;
    }),
  );
  return <StepField index={0} field="num" title="" />;
}

function LabelSize() {
  // Only the width begins with 10; as the first input in the page it is also the one that gets
  // typed into.
  const [typed] = useState(() => observable({ width: '10', high: '' }));
  return <PageSizeDialog typed={typed} onConfirm={ignore} />;
}

const asked = { title: '', hint: '', onConfirm: ignore };

/**
 * Fields that keep decimals, each starting at 10. Those that hold their own state ignore both
 * arguments. The first entry is also used by itself in the test about thousands.
 */
const amounts: Record<string, Draw> = {
  'a row of a form': (value, change) => (
    <FormEditorCell type="num" value={value} onValueChange={change} />
  ),
  'a row with a number keyboard': (value, change) => (
    <FormEditorCell keyboardType="numeric" value={value} onValueChange={change} />
  ),
  'a number': (value, change) => <NumberField title="" value={+value} onChange={change} />,
  'an amount': (value, change) => <AmountField title="" value={value} onChange={change} />,
  'an amount above keys': (value, change) => (
    <PadField title="" text={value} isNew={false} onChangeText={change} />
  ),
  'a price to try': (value, change) => (
    <PriceRulePreviewCard
      rule={{} as never}
      trialPurchasePrice={value}
      priceScale={2}
      onTrialPurchasePriceChange={change}
      onPressRecommendedRatio={ignore}
    />
  ),
  "an activity's step": () => <ActivityStep />,
  "a rebate's step": () => (
    <RebateRulesStoreProvider>
      <RebateStep />
    </RebateRulesStoreProvider>
  ),
  'a range of a crowd': () => <CrowdRange />,
  'a range to filter by': () => <Filter keyboardType="numeric" />,
  'a prompt': () => (
    <Opened
      open={() => PromptInputDialog.show({ ...asked, keyboardType: 'numeric', defaultText: '10' })}
    />
  ),
  'an alert': () => (
    <Opened open={() => Alert.alertInput({ keyboardType: 'numeric', defaultInputValue: '10' })} />
  ),
};

/**
 * Fields that keep no decimals: for these the third column of the entries counts, or the second
 * where there is no third.
 */
const wholeNumbers: Record<string, Draw> = {
  'a whole number in a form': (value, change) => (
    <FormEditorCell type="num" onlyInteger value={value} onValueChange={change} />
  ),
  pieces: (value, change) => <NumberField title="" onlyInteger value={+value} onChange={change} />,
  'a reward': (value, change) => (
    <WholeNumberField title="" isPercent={false} value={+value} onChange={change} />
  ),
  'a goal': (value, change) => (
    <GoalInput month={1} goal={value} onValueChange={(_month, goal) => change(goal)} />
  ),
  'a range of customers': (value, change) => (
    <RangeView title="" unit="" min={value} onChangeMin={change} onChangeMax={ignore} />
  ),
  'points that pay': (value, change) => (
    <ScoreRedeemFields
      error=""
      fields={[{ label: '', most: '', value, change }]}
      takeMost={ignore}
    />
  ),
  'days to filter by': () => <Filter keyboardType="number-pad" />,
  'a place in a list': () => (
    <Opened
      open={() =>
        showCustomDoubleLineDlg({ ...asked, keyboardType: 'number-pad', defaultText: '10' })
      }
    />
  ),
  'months until points expire': (value, change) => (
    <MonthsEditor months={+value} onConfirm={change} />
  ),
  'the size of a label': () => <LabelSize />,
};

/** These have no room for more than two digits. */
const SHORT = ['months until points expire', 'the size of a label'];

/** What is typed over the 10, what it comes to, and as a whole number. A list is pasted at once. */
const entries: [string | string[], string, string?][] = [
  ['12.50', '12.5', '12'],
  ['12,50', '12.5', '12'],
  [',5', '0.5', '0'],
  ['.5', '0.5', '0'],
  ['1,250', '1250'],
  ['1,250.50', '1250.5', '1250'],
  ['１２．５', '12.5', '12'],
  ['¥50', '50'],
  ['x5', '5'],
  ['5x6', '56'],
  ['1.5.6', '1.56', '1'],
  [['1,250.50'], '1250.5', '1250'],
  [['1.250,50'], '1250.5', '1250'],
  [['¥ 1 250,50'], '1250.5', '1250'],
  [['１２'], '12'],
];

/** What leaves the 10 there, and whether the user is told. */
const refused: [string | string[], isTold: boolean][] = [
  ['', false],
  ['x', false],
  ['.', true],
  [['x12'], true],
];

/** As a browser does: what is selected gives way. */
async function enter(field: HTMLInputElement, text: string) {
  // The text goes in where the selection is. If the 10 is wholly selected, '1' replaces it, and
  // '2' at the end then makes '12'. An input that reports no selection gets the text in front of
  // its value.
  const { value, selectionStart, selectionEnd } = field;
  const start = value.slice(0, selectionStart ?? 0);
  const typed = start + text + value.slice(selectionEnd ?? 0);
  // The async act also lets pending promises finish before the next key, so the field has been
  // drawn with the last one.
  await act(async () => {
    fireEvent.change(field, { target: { value: typed } });
  });
}

afterEach(async () => {
  // Popups go first, while their host is still there to hide them.
  await PopupHost.hide();
  cleanup();
});

stores.commonStore = { priceScale: 2 } as typeof stores.commonStore;

/**
 * flatMap passes the index of the group: 0 for the amounts, 1 for the whole numbers.
 */
const cases = [amounts, wholeNumbers].flatMap((fields, isWhole) =>
  Object.entries(fields).map(([name, draw]) => ({ name, draw, isWhole: isWhole === 1 })),
);

async function typeInto(draw: Draw, typed: string | string[]) {
  // Reset at each call, so isTold speaks of this entry alone.
  const say = vi.spyOn(Toast, 'show').mockReset();
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <OverlayHost />
      <Page draw={draw} />
    </SafeAreaProvider>,
  );
  // A popup draws its field later, and perhaps outside the rendered container, so the first input
  // of the whole document is awaited.
  const field = await vi.waitFor(() => {
    const found = document.querySelector('input');
    if (!found) throw new Error('There is no field yet');
    return found;
  });
  act(() => field.focus());
  // Read after the focus and before the first key: this is the text a refused entry has to leave
  // behind.
  const former = field.value;
  // A string is walked letter by letter, so '12.50' makes five entries; a list such as
  // ['1,250.50'] makes one, like a paste.
  for (const letters of typed) await enter(field, letters);
  await act(async () => field.blur());
  // Read after the blur, which may still rewrite the text, and before the popup with its field is
  // gone.
  const { value } = field;
  await act(() => PopupHost.hide());
  cleanup();
  return { former, value, isTold: say.mock.calls.length > 0 };
}

test.each(cases)('what is typed is what $name has', async ({ name, draw, isWhole }) => {
  // A missing third value means the whole number equals the amount: '1,250' is 1250 in both
  // groups, while '12.50' is 12.5 in one and 12 in the other.
  for (const [typed, amount, whole = amount] of entries) {
    // The length of the result decides, not of what is typed: '12.50' still runs with its 12,
    // '1,250' is left out because 1250 has four digits.
    if (whole.length > 2 && SHORT.includes(name)) continue;
    const { value, isTold } = await typeInto(draw, typed);
    // Compared as numbers, so '12.50' and '12.5' are the same. The entry stands in both arrays
    // only to name itself when the check fails.
    expect([typed, Number(value), isTold]).toEqual([
      typed,
      Number(isWhole ? whole : amount),
      false,
    ]);
  }
  // The field must show its former text again. A lone point and the pasted 'x12' are also reported
  // to the user, an empty entry and a lone letter are not. Typed key by key, 'x5' is accepted
  // above as 5.
  for (const [typed, isTold] of refused) {
    const { former, value, ...told } = await typeInto(draw, typed);
    expect([typed, value, told]).toEqual([typed, former, { isTold }]);
  }
});

test('a thousand is typed as people write it where the shop is', async () => {
  const [, draw] = Object.entries(amounts)[0];
  const typed = async (abbr: string, priceScale = 2) => {
    // Changes the shared object in place, so each call has to finish before the next sets its
    // currency; the awaits in the array below run one after the other.
    Object.assign(stores.commonStore, { moneyUnitData: { abbr }, priceScale });
    const { value } = await typeInto(draw, ['1', '.', '2', '5', '0']);
    return Number(value);
  };
  expect([await typed('TRY'), await typed('EUR'), await typed('KRW', 0)]).toEqual([
    1250, 1250, 1250,
  ]);
  // The same five keys: where a point parts the thousands they make 1250, with the yuan they make
  // 1.25.
  expect(await typed('CNY')).toBe(1.25);
});

const openingStock: Draw = (stockNum, change) => {
  // change returns nothing, so the row is told true, as if the stock had been accepted.
  const stock = { setSingle: (num: string) => change(num) ?? true };
  const store = { type: 'add', stockNum, stock, deleteSkus: [] };
  const item = { uiType: 'stock', title: '', editEnable: true };
  return <GoodsEditRow {...({ store, item } as never as GoodsEditRowProps)} />;
};

test.each([
  ['EUR', 'es', '1.250', ['ud.', 'uds.', '件', 'pc', 'Par', 'juego'], ['kg', 'm', 'rollo']],
  ['KZT', 'zh-Hans-CN', '1,250', ['件', '双', '条', '套', 'pc', 'шт.'], ['公斤', '米']],
])(
  'pieces are typed as pages write them: %s, %s',
  async (abbr, language, text, pieces, measures) => {
    // Sets currency and language together, as the expected reading depends on the pair.
    Object.assign(stores.commonStore, { moneyUnitData: { abbr }, priceScale: 2 });
    await updateLanguage(language);
    const typed = async (unit: string) => {
      const draw: Draw = (value, change) => (
        <NumberField title="" unit={unit} value={+value} onChange={change} />
      );
      // A field may show a decimal comma, which Number can't read: '1,25' becomes '1.25' first.
      return Number((await typeInto(draw, [...text])).value.replace(',', '.'));
    };
    // With a unit that is counted the mark parts thousands, so '1.250' in Spanish is 1250 pieces.
    // With one that is measured it is a decimal mark, and the same text means 1.25 kg.
    for (const unit of pieces) expect([unit, await typed(unit)]).toEqual([unit, 1250]);
    for (const unit of measures) expect([unit, await typed(unit)]).toEqual([unit, 1.25]);
    // The cleanup after each test leaves the language alone, so it is put back here for the tests
    // that follow.
    await updateLanguage('zh-Hans-CN');
  },
);

test.each<[currency: string, language: string, comma: number]>([
  ['EUR', 'zh-Hans-CN', 1.25],
  ['EUR', 'es', 1.25],
  ['KRW', 'zh-Hans-CN', 1250],
  ['CNY', 'zh-Hans-CN', 1250],
])('a scale that shows 1.250 means no thousand: %s, %s', async (abbr, language, comma) => {
  // The won has no decimals in its prices, yet '1.250' must still be read as 1.25 in these fields,
  // which hold quantities.
  const priceScale = abbr === 'KRW' ? 0 : 2;
  const hasPermission = () => true;
  Object.assign(stores.commonStore, { moneyUnitData: { abbr }, priceScale, hasPermission });
  await updateLanguage(language);
  // Two fields that are given no unit: a bare number and the opening stock of goods.
  for (const draw of [amounts['a number'], openingStock]) {
    const typed = async (text: string) =>
      Number((await typeInto(draw, [...text])).value.replace(',', '.'));
    // The point means decimals in all four cases. What the comma means differs: 1.25 with the
    // euro, 1250 with the won and the yuan.
    expect([await typed('1.250'), await typed('1,250')]).toEqual([1.25, comma]);
    // Whoever weighs nothing writes pieces as pages do, also where a field can't say what it counts.
    defaultUnit.areAllCounted = true;
    expect(await typed(countText(1250))).toBe(1250);
    // Put back before the next field, which would otherwise read '1.250' as pieces.
    defaultUnit.areAllCounted = false;
  }
  await updateLanguage('zh-Hans-CN');
});

test('a price without decimals can be typed as 39.000 above the keys of a page, whose own point is off', async () => {
  stores.commonStore.priceScale = 0;
  const item = { realPrice: 10, showDiscount: 1, goodsItem: {} };
  // Writes the price back into the item, which is where the result is checked.
  const updatePrice = (price: number) => Object.assign(item, { realPrice: price });
  const entry = new PriceEntry({ item, updatePrice } as never, ignore);
  await typeInto(() => <PricePad entry={entry} hasDiscount={false} />, '39.000');
  expect(item.realPrice).toBe(39_000);

  // typeInto has removed its page, so the pad is drawn again to look at its keys.
  render(<PricePad entry={entry} hasDiscount={false} />);
  // A key that is on has no aria-disabled attribute and gives null; one that is off gives the text
  // 'true'.
  const isOff = (key: string) => screen.getByRole('button', { name: key }).ariaDisabled;
  expect([isOff('9'), isOff('.')]).toEqual([null, 'true']);
});

test('real keys go on with an amount that the keys of the page began', async () => {
  const told: string[] = [];
  // What is typed is only noted and not fed back, so the field's text changes just when the test
  // draws it anew.
  const draw = (text: string, isNew: boolean) => (
    <PadField title="" text={text} isNew={isNew} onChangeText={(typed) => told.push(typed)} />
  );
  const { container, rerender } = render(draw('100', true));
  const field = container.querySelector('input') as HTMLInputElement;
  act(() => field.focus());
  // These two come from the page's own keys, as new text from outside while the field has the
  // focus. isNew is false now, so the amount is to be continued.
  for (const text of ['1', '12']) await act(async () => rerender(draw(text, false)));
  await enter(field, '3');
  // The caret must stand behind the 12 for '3' to make '123'; with the text still selected it
  // would make '3'.
  expect(told).toEqual(['123']);
  // Another way to pay brings its own amount, which the next key replaces.
  await act(async () => rerender(draw('80', true)));
  // With isNew true the 80 gives way to the next key: '5' and not '805'.
  await enter(field, '5');
  expect(told).toEqual(['123', '5']);
});
