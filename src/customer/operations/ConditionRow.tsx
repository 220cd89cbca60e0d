/*
 * Draws one condition of a crowd as a tick box with its name and two number fields for the ends of
 * the range. It holds no state of its own: ticks and typed text go to the store, which alters the
 * condition, and the observers draw it again from there. The fields can be typed in only while the
 * condition is ticked.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { NumberInput } from '../../components/form/NumberInput';
import { plainField } from '../../components/form/plainField';
import { Tick } from '../../components/icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { counted } from '../../core/texts/punctuation';
import { type Condition, CustomCrowdStore, type Side } from './CustomCrowdStore';

interface RowProps {
  store: CustomCrowdStore;
  condition: Condition;
}

/** What a crowd's customers have in common, from the smallest number to the largest. */
export const ConditionRow = observer(function ConditionRow({ store, condition }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, unit, selected } = condition;
  // The tick, the name and the unit form one large target for the finger. The unit is nested in
  // the name's Text, so that it flows on with it and counts towards the two lines allowed.
  return (
    <View style={styles.row}>
      <TouchableOpacity
        style={styles.name}
        accessibilityRole="checkbox"
        accessibilityLabel={name}
        aria-checked={selected}
        onPress={() => store.toggle(condition)}
      >
        <Tick isOn={selected} />
        <Text style={styles.title} numberOfLines={2}>
          {name}
          {unit ? <Text style={styles.hint}>{counted(unit)}</Text> : null}
        </Text>
      </TouchableOpacity>
      <SideField store={store} condition={condition} side="min" />
      <View style={styles.dash} />
      <SideField store={store} condition={condition} side="max" />
    </View>
  );
});

/**
 * Serves both ends of the range. The side picks the entry in condition.var that is read and
 * written, and the hint as well.
 */
const SideField = observer(function SideField(props: RowProps & { side: Side }) {
  const { store, condition, side } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  // Also part of the accessibility label, without which the two fields of a row would sound alike
  // to a screen reader.
  const hint = t(side === 'min' ? 'smallest' : 'largest');
  // Unticking keeps the range in view at half strength but closes it to typing. An end that is
  // null or undefined shows as an empty field, while 0 stays "0" because ?? lets it through. The
  // store may refuse a typed text, and then the value remains as it was.
  return (
    <NumberInput
      style={[styles.field, !condition.selected && styles.closed]}
      accessibilityLabel={`${condition.name} ${hint}`}
      editable={condition.selected}
      isWhole={condition.valueType === 'int'}
      canBeNegative={condition.mayBeNegative}
      maxLength={CustomCrowdStore.lengthOf(condition)}
      placeholder={hint}
      placeholderTextColor={theme.colors.qk_quaternaryInfoColor}
      selectionColor={theme.colors.qk_primaryColor}
      value={String(condition.var[side] ?? '')}
      onChangeText={(text) => store.change(condition, side, text)}
    />
  );
});

/**
 * The name is as high as its row, so a press anywhere along that height ticks it.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    hint: text.caption,
    row: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 16,
      borderTopWidth: 1,
      borderTopColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: { flex: 1, height: 50, flexDirection: 'row', alignItems: 'center', gap: 10 },
    title: { ...text.value, flexShrink: 1 },
    field: {
      ...text.body,
      ...plainField,
      width: 68,
      height: 32,
      borderRadius: 4,
      textAlign: 'center',
      color: colors.qk_primaryInfoColor,
      backgroundColor: colors.qk_primaryFillColor,
    },
    closed: { opacity: 0.5 },
    dash: { width: 10, height: 1, margin: 6, backgroundColor: colors.qk_tertiaryInfoColor },
  });
}
