import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import type { Json } from '../../core/Json';
import { t } from '../../core/texts/i18n';
import { IconFont } from '../icons/IconFont';
import { showError } from '../popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { SlideFilterComponent, type SlideFilterProps } from './SlideFilterComponent';
import type { SlideFilterItem } from './SlideFilterItem';
import type { SlideFilterStore } from './SlideFilterStore';

/** A list with a panel that narrows it, as its store has it. */
export interface PanelledList {
  /** What the panel offers. */
  readonly slideFilterDataSource: readonly SlideFilterItem[];
  slideFilterChanged(values: Json): void;
  /** The conditions that came of it: none while the panel narrows nothing. */
  readonly slideFilterParams: Json;
  /** Keeps what was chosen in the panel for longer than the page stands, or shows what it began with. */
  readonly panel?: SlideFilterStore;
  reload(): Promise<unknown>;
}

export interface PanelProps
  extends Pick<SlideFilterProps, 'navigation' | 'lazyLoadOptions' | 'onConfigFilterParams'> {
  store: PanelledList;
}

/** Opens the panel beside a list, and is coloured while that narrows the list. Short, it is only the icon. */
export const FilterButton = observer(function FilterButton({
  store,
  isShort,
  ...others
}: PanelProps & { isShort?: boolean }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const panel = useRef<SlideFilterComponent>(null);
  const isFiltered = Object.keys(store.slideFilterParams).length > 0;
  const color = isFiltered ? colors.qk_primaryColor : colors.qk_secondaryInfoColor;
  // Where all filters are hidden, the panel is the way to show them again.
  if (!store.slideFilterDataSource.length && !others.onConfigFilterParams) return null;
  return (
    <TouchableOpacity
      style={styles.button}
      accessibilityRole="button"
      accessibilityLabel={t('filter')}
      aria-selected={isFiltered}
      aria-pressed={isFiltered}
      onPress={() => panel.current?.show()}
    >
      {isShort ? null : <Text style={[styles.text, { color }]}>{t('filter')}</Text>}
      <IconFont name="ic_filter" size={16} color={color} />
      <SlideFilterComponent
        {...others}
        ref={panel}
        store={store.panel}
        dataSource={store.slideFilterDataSource}
        onValueChanged={(values) => {
          store.slideFilterChanged(values);
          store.reload().catch(showError);
        }}
      />
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    button: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 4,
      paddingHorizontal: 16,
    },
    text: texts(theme).note,
  });
}
