// @vitest-environment jsdom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { afterEach, expect, test, vi } from 'vitest';
import { type Stores, stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { PriceIntegerMethod } from '../PriceIntegerMethod';
import { RoundingRuleSection } from '../RoundingRuleSection';
import { PrecisionMode } from './PrecisionMode';
import type { PriceRule } from './PriceRule';
import { PriceRuleEditScreen } from './PriceRuleEditScreen';

// It follows a phone's keyboard, and there is none here.
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

afterEach(cleanup);

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
};

test('a ratio that is still being typed is saved, since a tap leaves a phone’s field as it is', async () => {
  stores.commonStore = { curMoneyUnit: '元', priceScale: 2 } as Stores['commonStore'];
  stores.priceTypeStore = { availablePriceList: [] } as unknown as Stores['priceTypeStore'];
  stores.userStore = {} as Stores['userStore'];
  const rule: PriceRule = {
    ruleId: 'r',
    shopIds: 'all',
    srcPriceType: '0',
    discount: 100,
    fixedNum: 0,
    precisionMode: PrecisionMode.Round,
  };
  const onSave = vi.fn();
  const goBack = vi.fn();
  const navigation = { isFocused: () => true, addListener: () => () => {}, goBack };
  const route = { key: 'rule', name: 'PriceRuleEditScreen', params: { rule, onSave } };
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <PriceRuleEditScreen {...({ navigation, route } as unknown as ScreenProps<never>)} />
    </SafeAreaProvider>,
  );
  const ratio = screen.getByLabelText(t('ratioInPercent'));
  ratio.focus();
  fireEvent.change(ratio, { target: { value: '150' } });
  fireEvent.click(screen.getByLabelText(t('confirm')));
  await waitFor(() => expect(onSave).toHaveBeenCalledWith({ ...rule, discount: 150 }));
  expect(goBack).toHaveBeenCalledOnce();
});

test('a last digit that is none leaves the field empty, as the rule is', async () => {
  render(
    <RoundingRuleSection
      integerMethod={PriceIntegerMethod.Custom}
      onMethodChange={() => {}}
      priceRate={{ mantissa: '' }}
      onCustomPriceChange={() => {}}
    />,
  );
  const digit = screen.getByLabelText<HTMLInputElement>(t('setMantissa'));
  digit.focus();
  fireEvent.change(digit, { target: { value: '12' } });
  expect(digit.value).toBe('12');
  fireEvent.blur(digit);
  await waitFor(() => expect(digit.value).toBe(''));
});
