import { useRef } from 'react';
import {
  ScrollView,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import { t } from '../../core/texts/i18n';
import { ConfirmButton } from '../form/ConfirmButton';
import { IconFont } from '../icons/IconFont';
import { Tick } from '../icons/Tick';
import { Popover, type PopoverHandle } from '../popup/Popover';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import {
  ALL_SHOPS_LABEL,
  ALL_SHOPS_VALUE,
  type ShopChoice,
  type ShopOption,
  useShopDisplayText,
  useShopSelect,
} from './useShopSelect';

interface Props {
  value?: ShopChoice | null;
  options: readonly ShopOption[];
  multiple?: boolean;
  onChange: (choice: ShopChoice) => void;
  showReset?: boolean;
  hideArrow?: boolean;
  /** Opens the list over the whole width of the pane instead of the trigger's. */
  fullScreenWidth?: boolean;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}

/** Chooses one shop or several, or all of them. */
export function ShopMultiSelect(props: Props) {
  const { value, options, multiple, onChange, fullScreenWidth = true, style } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const popover = useRef<PopoverHandle>(null);
  return (
    <Popover
      ref={popover}
      isWide={fullScreenWidth}
      panelStyle={fullScreenWidth ? undefined : styles.narrow}
      renderContent={() => (
        <ShopMultiSelectContent
          value={value}
          options={options}
          multiple={multiple}
          showReset={props.showReset}
          onChange={onChange}
          onClose={() => popover.current?.hide()}
        />
      )}
    >
      <ShopMultiSelectTrigger
        value={value}
        options={options}
        multiple={multiple}
        hideArrow={props.hideArrow}
        style={style}
        textStyle={props.textStyle}
      />
    </Popover>
  );
}

interface ContentProps extends Pick<Props, 'value' | 'options' | 'multiple' | 'showReset'> {
  onChange: (choice: ShopChoice) => void;
  onClose: () => void;
}

export function ShopMultiSelectContent(props: ContentProps) {
  const { options, multiple, showReset = true } = props;
  const select = useShopSelect(props);
  const all = { value: ALL_SHOPS_VALUE, label: ALL_SHOPS_LABEL() };
  const shops = [all, ...options.filter((option) => option.value !== ALL_SHOPS_VALUE)];
  return (
    <>
      <ScrollView>
        {shops.map((shop) => (
          <ShopSelectOption
            key={shop.value}
            {...shop}
            selected={
              multiple
                ? select.isSelected(shop.value)
                : (select.selectedValue || ALL_SHOPS_VALUE) === shop.value
            }
            onSelect={select.handleSelect}
          />
        ))}
      </ScrollView>
      {multiple ? (
        <ShopSelectFooter
          showReset={showReset}
          onReset={select.handleReset}
          onConfirm={select.handleConfirm}
        />
      ) : null}
    </>
  );
}

type TriggerProps = Pick<
  Props,
  'value' | 'options' | 'multiple' | 'hideArrow' | 'style' | 'textStyle'
>;

export function ShopMultiSelectTrigger(props: TriggerProps) {
  const { hideArrow, style, textStyle } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={[styles.trigger, style]}>
      <Text style={[styles.triggerText, textStyle]} numberOfLines={1}>
        {useShopDisplayText(props)}
      </Text>
      {hideArrow ? null : (
        <IconFont name="ic_arrow_10_down" size={9} color={colors.qk_tertiaryInfoColor} />
      )}
    </View>
  );
}

interface OptionProps extends ShopOption {
  selected: boolean;
  disabled?: boolean;
  onSelect: (value: string) => void;
  style?: StyleProp<ViewStyle>;
}

export function ShopSelectOption(props: OptionProps) {
  const { value, label, selected, disabled, onSelect } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={[styles.option, disabled && styles.disabled, props.style]}
      accessibilityRole="menuitem"
      aria-selected={selected}
      disabled={disabled}
      onPress={() => onSelect(value)}
    >
      <Text style={[styles.optionText, selected && styles.selected]} numberOfLines={1}>
        {label}
      </Text>
      {selected ? <Tick isOn /> : null}
    </TouchableOpacity>
  );
}

interface FooterProps {
  showReset?: boolean;
  onReset: () => void;
  onConfirm: () => void;
}

export function ShopSelectFooter({ showReset, onReset, onConfirm }: FooterProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.footer}>
      {showReset ? (
        <TouchableOpacity style={styles.reset} accessibilityRole="button" onPress={onReset}>
          <Text style={styles.resetText}>{t('reset')}</Text>
        </TouchableOpacity>
      ) : null}
      <ConfirmButton style={styles.confirm} text={t('confirm')} onClick={onConfirm} />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    narrow: { width: 260 },
    trigger: {
      height: 44,
      marginHorizontal: 10,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
    },
    triggerText: { ...text.body, minWidth: 50, maxWidth: 240, color: colors.qk_bigTitleInfoColor },
    option: {
      height: 44,
      marginHorizontal: 20,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_secondaryButtonBorderColor,
    },
    disabled: { opacity: 0.4 },
    optionText: { ...text.body, flexShrink: 1 },
    selected: { color: colors.qk_primaryColor },
    footer: {
      flexDirection: 'row',
      gap: 16,
      paddingHorizontal: 16,
      paddingVertical: 8,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    reset: {
      flexGrow: 1,
      height: 44,
      paddingHorizontal: 16,
      borderRadius: 22,
      borderWidth: 1,
      borderColor: colors.qk_tertiaryInfoColor,
      alignItems: 'center',
      justifyContent: 'center',
    },
    resetText: text.body,
    confirm: { flex: 4 },
  });
}
