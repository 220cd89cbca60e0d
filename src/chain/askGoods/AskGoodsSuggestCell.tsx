/*
 * Draws one proposed colour and size with its stock figures, a tick and a field for the number to
 * ask for. The row keeps no state of its own: the tick and the number are read from the store, and
 * presses and typing go back to it with `row` as the key. As an observer, the cell is drawn again
 * when the observable values it has read change.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { NumberField } from '../../components/form/NumberField';
import { Touchable } from '../../components/form/Touchable';
import { Tick } from '../../components/icons/Tick';
import { goodsPicture } from '../../components/picture/goodsPicture';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { AskGoodsSuggestStore } from './AskGoodsSuggestStore';
import type { Proposal } from './replenishmentApi';

/**
 * Used both for choosing the picture's source and for its drawn size, so the two stay in step.
 */
const PICTURE = 64;

interface Props {
  store: AskGoodsSuggestStore;
  row: Proposal;
}

/** A proposed colour and size, to be ticked and asked for in another number. */
export const AskGoodsSuggestCell = observer(function AskGoodsSuggestCell({ store, row }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Goods on their way may be missing from a proposal and are then shown as 0.
  const { name, code, colorName, sizeName, stockNum, comingNum = 0, proposalNum } = row;
  const isTicked = store.ticked.has(row);
  // Pairs of title and value; the titles of the first two come from the shop's own names for its
  // specifications. The title also serves as the React key, so the four must differ.
  const facts = [
    [stores.commonStore.spec1.name, colorName],
    [stores.commonStore.spec2.name, sizeName],
    [t('ownStock'), stockNum],
    [t('comingStock'), comingNum],
  ];
  // The number field stands outside the touchable head, so pressing it doesn't toggle the tick.
  // While typing, `onType` hands the number to `ticked`, and `onChange` passes it to
  // `updateAskNum`. The suggested number beside it is always the proposal's own, whatever the user
  // enters.
  return (
    <View style={styles.card}>
      <Touchable
        role="checkbox"
        aria-checked={isTicked}
        aria-label={[name, colorName, sizeName].join(' ')}
        style={styles.head}
        onPress={() => store.ticked.toggle(row)}
      >
        <Tick isOn={isTicked} />
        <KZImageView
          name={name}
          style={styles.picture}
          source={goodsPicture(row, PICTURE).source}
          userInteractionEnabled={false}
        />
        <View style={styles.texts}>
          <Text style={styles.name} numberOfLines={1}>
            {name}
          </Text>
          <Text style={styles.note}>{code}</Text>
          <View style={styles.facts}>
            {facts.map(([title, value]) => (
              <Text key={title} style={styles.fact} numberOfLines={1}>
                {`${title} `}
                <Text style={styles.value}>{value}</Text>
              </Text>
            ))}
          </View>
        </View>
      </Touchable>
      <View style={styles.foot}>
        <Text style={styles.proposed}>{`${t('suggested')} ${proposalNum}`}</Text>
        <Text style={styles.note}>{t('quantityToAsk')}</Text>
        <NumberField
          title={`${name} ${colorName} ${sizeName}`}
          value={store.numOf(row)}
          emptyToZero
          style={styles.field}
          onType={(num) => store.ticked.type(row, num)}
          onChange={(num) => store.updateAskNum(row, num)}
        />
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // At half the width each, the four facts wrap into two rows of two. The texts take the space
  // that the tick and the picture leave, and `proposed` stretches so that the label and field are
  // pushed to the right.
  return StyleSheet.create({
    card: { paddingHorizontal: 16, backgroundColor: colors.qk_secondaryBackgroundColor },
    head: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingTop: 12 },
    picture: { width: PICTURE, height: PICTURE, borderRadius: 6 },
    texts: { flex: 1, gap: 4 },
    name: text.value,
    note: { ...text.note, color: colors.qk_tertiaryInfoColor },
    facts: { flexDirection: 'row', flexWrap: 'wrap' },
    fact: {
      ...text.note,
      width: '50%',
      color: colors.qk_tertiaryInfoColor,
    },
    value: { color: colors.qk_primaryInfoColor },
    foot: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'flex-end',
      gap: 10,
    },
    field: { width: 72 },
    proposed: {
      ...text.body,
      flex: 1,
      paddingLeft: 34,
      color: colors.qk_primaryColor,
    },
  });
}
