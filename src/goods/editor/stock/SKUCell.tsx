/*
 * Draws one line of a bill's details: colour, size, the signed change and what remained
 * afterwards, all from the item it is given.
 */
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { captioned } from '../../../core/texts/punctuation';

interface Props {
  item: {
    colorCaption: string;
    sizeCaption: string;
    inOutType: number;
    /** Without sign. */
    num: number;
    remainNum: number;
  };
}

/**
 * The one inOutType that gets a minus; any other value gets a plus. As num comes without a sign, 3
 * shows as '-3' for type 1 and a negative num would show two signs.
 */
const OUT = 1;

/** What a bill changed of one colour and size. */
export function SKUCell({ item }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.spec}>{item.colorCaption}</Text>
      <Text style={styles.spec}>{item.sizeCaption}</Text>
      <Text style={styles.num}>{`${item.inOutType === OUT ? '-' : '+'}${item.num}`}</Text>
      <Text style={styles.remain}>{captioned(t('storageDelivery'), item.remainNum, ':')}</Text>
    </View>
  );
}

/**
 * The flex shares, 0.8 to 1, are the same in each row, so the columns line up from row to row.
 */
function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    row: { height: 34, flexDirection: 'row', alignItems: 'center' },
    spec: { ...text.body, flex: 0.8 },
    num: { ...text.value, flex: 1, textAlign: 'center' },
    remain: { ...text.note, flex: 0.8, textAlign: 'right' },
  });
}
