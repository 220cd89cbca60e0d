import { observer } from 'mobx-react-lite';
import { type Ref, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { NumberInput } from '../../components/form/NumberInput';
import { plainField } from '../../components/form/plainField';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { times } from '../../core/numbers/DecimalMath';
import { isChineseLocale, t } from '../../core/texts/i18n';
import { otherWayRound, tenthsFromWritten, writtenTenths } from '../../core/texts/writtenDiscount';
import type { ActivityEditStore } from './ActivityEditStore';
import type { RuleItem } from './RuleItem';
import type { StepField } from './stepFault';

interface Props {
  store: ActivityEditStore;
  item: RuleItem;
  /** The words before, between and after the two numbers. */
  words: string[];
  /** The second number is a discount. */
  isPart?: boolean;
  canRemove: boolean;
  ref?: Ref<View>;
}

/** One step of the rule, a sentence with two numbers to type. */
export const RuleRow = observer(function RuleRow(props: Props) {
  const { store, item, words, isPart, canRemove, ref } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { canEdit } = store;
  /** A discount as it is being written: 85 becomes 8.5 once that has ended. */
  const [typed, setTyped] = useState<string>();
  const faults = new Set([item.faults.num, item.faults.value]);
  const faultText = [...faults].flatMap((fault) => (fault ? t(fault) : [])).join('; ');

  const field = (name: StepField, label: string) => {
    const isDiscount = isPart && name === 'value';
    const written = isDiscount ? writtenTenths(item[name]) : item[name];
    return canEdit ? (
      <NumberInput
        style={[styles.field, item.faults[name] && styles.wrong]}
        accessibilityLabel={label}
        testID={`rule-${name}`}
        value={isDiscount ? (typed ?? written) : written}
        isWhole={(isDiscount && !isChineseLocale()) || undefined}
        onChangeText={(text) => {
          if (isDiscount) setTyped(text);
          store.typeStep(item, name, isDiscount ? tenthsFromWritten(text) : text);
        }}
        onFocus={() => store.retypeStep(item, name)}
        onBlur={() => {
          setTyped(undefined);
          store.checkStep(item, name);
        }}
      />
    ) : (
      <Text style={styles.word}>{written}</Text>
    );
  };

  return (
    <View style={styles.row} ref={ref}>
      <View style={styles.sentence}>
        <Text style={styles.word}>{words[0]}</Text>
        {field('num', `${words[0]}…${words[1]}`)}
        <Text style={styles.word}>{words[1]}</Text>
        {field('value', `${words[1]}…${words[2]}`)}
        <Text style={styles.word}>{words[2]}</Text>
        {isPart && Number(item.value) ? (
          <Text style={styles.note}>{otherWayRound(times(item.value, 10))}</Text>
        ) : null}
        {canEdit && canRemove ? (
          <Touchable
            style={styles.remove}
            hitSlop={8}
            accessibilityRole="button"
            onPress={() => store.removeStep(item)}
          >
            <Text style={styles.removeText}>{t('delete')}</Text>
          </Touchable>
        ) : null}
      </View>
      {/* Its place is kept: a button that moves while it is pressed isn't pressed. */}
      {canEdit ? <Text style={styles.fault}>{faultText}</Text> : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      paddingLeft: 16,
      paddingRight: 16,
      paddingVertical: 8,
      gap: 4,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    sentence: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
    word: text.value,
    note: text.note,
    field: {
      ...text.value,
      ...plainField,
      width: 76,
      height: 34,
      textAlign: 'center',
      borderWidth: StyleSheet.hairlineWidth * 2,
      borderRadius: 6,
      borderColor: colors.qk_primarySeparatorColor,
    },
    wrong: { borderColor: colors.qk_redColor },
    remove: { marginLeft: 'auto' },
    removeText: text.note,
    fault: { ...text.note, minHeight: 18, color: colors.qk_redColor },
  });
}
