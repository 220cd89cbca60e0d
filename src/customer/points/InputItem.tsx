import { StyleSheet, Text, View } from 'react-native';
import { NumberField } from '../../components/form/NumberField';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { pointsUnit } from './pointsUnit';
import { getScoreControlBorderColor } from './ScoreControls';

/** What a number in a rule of points stands for. */
export const EditType = { score: 'score', price: 'price', rate: 'rate' } as const;

type EditKind = (typeof EditType)[keyof typeof EditType];

const unitOf: Record<EditKind, (value?: number | string) => string> = {
  score: pointsUnit,
  price: () => stores.commonStore.curMoneyUnit,
  rate: () => '%',
};

interface Props {
  title: string;
  type: EditKind;
  value?: number | string;
  editable?: boolean;
  onChange: (value: number) => void;
}

/** A number of a rule, in a frame with its unit. */
export function InputItem({ title, type, value, editable, onChange }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const unit = unitOf[type](value);
  return (
    <View style={[styles.frame, { borderColor: getScoreControlBorderColor(theme) }]}>
      <NumberField
        style={styles.field}
        title={title}
        value={Number(value) || 0}
        unit={unit}
        isMoney={type === EditType.price}
        editable={editable}
        emptyToZero
        onChange={onChange}
      />
      <Text style={styles.unit}>{unit}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    frame: {
      height: 32,
      alignSelf: 'flex-start',
      flexDirection: 'row',
      alignItems: 'center',
      paddingRight: 6,
      borderWidth: 1,
      borderRadius: 4,
    },
    field: { width: 62, height: 30, borderBottomWidth: 0 },
    unit: { ...text.value, marginLeft: 6 },
  });
}
