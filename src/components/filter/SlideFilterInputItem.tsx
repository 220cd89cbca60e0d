import { type KeyboardTypeOptions, StyleSheet, TextInput, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { isNumberKeyboard } from '../../platform/numberKeyboard';
import { NumberInput } from '../form/NumberInput';
import { plainField } from '../form/plainField';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { Chip } from './Chip';
import { GridView } from './GridView';

interface Props {
  defaultValue?: string;
  onInputDidChanged: (value: string) => void;
  keyboardType?: KeyboardTypeOptions;
  /** "followUp" offers days since the last follow-up, otherwise days without a purchase. */
  dateType?: string;
  showExt?: boolean;
  maxLength?: number;
  dataType?: string;
  isShowDefault?: boolean;
}

/** Customers who never bought anything. */
const neverBought = 'lastDateNull';

function quickChoices(dateType?: string) {
  if (dateType === 'followUp') {
    return [
      { value: '0', title: t('today') },
      { value: '7', title: t('daysNotFollowUp', { days: 7 }) },
      { value: '30', title: t('daysNotFollowUp', { days: 30 }) },
    ];
  }
  return [
    { value: neverBought, title: t('notConsumed') },
    { value: '30', title: t('thirtyDays') },
    { value: '90', title: t('ninetyDays') },
    { value: '180', title: t('oneHunEightyDays') },
  ];
}

/** A text of the filter panel, often a number of days with quick choices. */
export function SlideFilterInputItem(props: Props) {
  const { defaultValue: value = '', onInputDidChanged, showExt, dateType } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const Field = isNumberKeyboard(props.keyboardType) ? NumberInput : TextInput;
  return (
    <>
      {showExt ? (
        <GridView
          containerStyle={styles.grid}
          items={quickChoices(dateType).map((choice) => (
            <Chip
              key={choice.value}
              title={choice.title}
              isChosen={choice.value === value}
              onPress={() => onInputDidChanged(choice.value === value ? '' : choice.value)}
            />
          ))}
        />
      ) : null}
      <View style={styles.bar}>
        <Field
          style={styles.input}
          value={value === neverBought ? '' : value}
          onChangeText={onInputDidChanged}
          keyboardType={props.keyboardType}
          maxLength={props.maxLength}
          placeholder={t('pleaseInput')}
          placeholderTextColor={theme.colors.qk_quaternaryInfoColor}
          selectionColor={theme.colors.qk_primaryColor}
        />
      </View>
    </>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    grid: { backgroundColor: 'transparent' },
    bar: {
      height: 36,
      marginHorizontal: 9,
      marginBottom: 9,
      paddingHorizontal: 5,
      borderRadius: 6,
      justifyContent: 'center',
      backgroundColor: colors.qk_tertiarySeparatorColor,
    },
    input: {
      ...text.body,
      height: 26,
      ...plainField,
      paddingHorizontal: 10,
      borderRadius: 4,
      backgroundColor: colors.qk_secondaryBackgroundColor,
      color: colors.qk_primaryInfoColor,
    },
  });
}
