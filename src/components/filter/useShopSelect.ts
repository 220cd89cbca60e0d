import { useEffect, useMemo, useState } from 'react';
import { t } from '../../core/texts/i18n';

/** The value of the choice of all shops. It never stands together with shops. */
export const ALL_SHOPS_VALUE = '-1';
export const ALL_SHOPS_LABEL = () => t('allShops');

export interface ShopOption {
  value: string;
  label: string;
}

/** One shop's id, or a list of them where several may be chosen. */
export type ShopChoice = string | string[];

interface SelectOptions {
  value?: ShopChoice | null;
  multiple?: boolean;
  onChange?: (choice: ShopChoice) => void;
  onClose?: () => void;
}

/** The choice while the user makes it. Several shops are reported on confirm only. */
export function useShopSelect({ value, multiple = false, onChange, onClose }: SelectOptions) {
  const [selectedValue, setSelectedValue] = useState(() => startChoice(value, multiple));
  // The same shops come as a new list each time the page around the choice is drawn.
  const given = String(value ?? '');
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was ticked meanwhile stays
  useEffect(() => setSelectedValue(startChoice(value, multiple)), [given, multiple]);

  return {
    selectedValue,
    handleSelect(shop: string) {
      if (multiple) {
        setSelectedValue((choice) => toggleShop([choice].flat(), shop));
        return;
      }
      setSelectedValue(shop);
      onChange?.(shop);
      onClose?.();
    },
    handleReset() {
      setSelectedValue(multiple ? [] : '');
    },
    handleConfirm() {
      onChange?.(selectedValue);
      onClose?.();
    },
    isSelected: (shop: string) => multiple && selectedValue.includes(shop),
  };
}

function startChoice(value: ShopChoice | null | undefined, multiple: boolean): ShopChoice {
  if (!multiple) return value ?? '';
  return value ? [value].flat() : [];
}

export function toggleShop(choice: string[], shop: string): string[] {
  if (shop === ALL_SHOPS_VALUE) return [ALL_SHOPS_VALUE];
  if (choice.includes(shop)) return choice.filter((other) => other !== shop);
  return [...choice.filter((other) => other !== ALL_SHOPS_VALUE), shop];
}

interface TextOptions {
  value?: ShopChoice | null;
  options: readonly ShopOption[];
  multiple?: boolean;
}

export function useShopDisplayText({ value, options, multiple = false }: TextOptions): string {
  return useMemo(() => shopDisplayText(value, options, multiple), [value, options, multiple]);
}

export function shopDisplayText(
  value: ShopChoice | null | undefined,
  options: readonly ShopOption[],
  multiple: boolean,
): string {
  if (!value?.length) return ALL_SHOPS_LABEL();
  if (multiple && !Array.isArray(value)) return '';
  const shops = [value].flat();
  if (multiple && shops.length > 1 && !shops.includes(ALL_SHOPS_VALUE)) {
    return t('shopCount', { count: shops.length });
  }
  if (shops.includes(ALL_SHOPS_VALUE)) return ALL_SHOPS_LABEL();
  return options.find((option) => option.value === shops[0])?.label ?? '';
}
