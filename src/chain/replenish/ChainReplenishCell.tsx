import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { NumberField } from '../../components/form/NumberField';
import { Touchable } from '../../components/form/Touchable';
import { Tick } from '../../components/icons/Tick';
import { StatusTag } from '../../components/list/StatusTag';
import { goodsPicture } from '../../components/picture/goodsPicture';
import { KZImageView } from '../../components/picture/KZImageView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import type { ReplenishRecord } from '../askGoods/replenishmentApi';
import type { ChainReplenishStore } from './ChainReplenishStore';

const PICTURE = 90;

interface Props {
  store: ChainReplenishStore;
  row: ReplenishRecord;
}

/** A colour and size that the shop should ask for, or has asked for. */
export const ChainReplenishCell = observer(function ChainReplenishCell({ store, row }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, code, colorName, sizeName, bizDate, stockNum, planDays } = row;
  const isOpen = store.canSelect(row);
  const { num, isSelected } = store.entryOf(row);
  return (
    <View style={styles.row}>
      <Touchable
        role="checkbox"
        aria-checked={isSelected}
        aria-label={[name, colorName, sizeName].join(' ')}
        style={styles.head}
        disabled={!isOpen}
        onPress={() => store.toggle(row)}
      >
        <Tick isOn={isSelected} />
        <KZImageView
          name={name}
          style={styles.picture}
          source={goodsPicture(row, PICTURE).source}
          userInteractionEnabled={false}
        />
        <View style={styles.texts}>
          <View style={styles.line}>
            <Text style={styles.name} numberOfLines={1}>
              {name}
            </Text>
            <Text style={[styles.note, styles.date]}>{DateUtl.dateText(bizDate)}</Text>
          </View>
          <Text style={styles.note} numberOfLines={1}>
            {[code, colorName, sizeName].filter(Boolean).join('  ')}
          </Text>
          <Text style={styles.note}>{`${t('ownStock')} ${stockNum}`}</Text>
          <View style={styles.line}>
            <Text style={[styles.note, styles.rule]} numberOfLines={2}>
              {t('ruleOfProposal', { count: planDays })}
            </Text>
            <StatusTag
              text={t(isOpen ? 'notAskedYet' : 'alreadyAsked')}
              status={isOpen ? 'warning' : 'success'}
            />
          </View>
        </View>
      </Touchable>
      {isOpen ? (
        <View style={styles.entry}>
          <Text style={styles.note}>{t('quantityToAsk')}</Text>
          <NumberField
            title={`${name} ${colorName} ${sizeName}`}
            value={num}
            emptyToZero
            style={styles.field}
            onChange={(typed) => store.setNum(row, typed)}
          />
        </View>
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: { padding: 12, backgroundColor: colors.qk_secondaryBackgroundColor },
    head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    picture: { width: PICTURE, height: PICTURE, borderRadius: 6 },
    texts: { flex: 1, gap: 6 },
    line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8 },
    name: { ...text.value, flexShrink: 1 },
    note: { ...text.note, color: colors.qk_tertiaryInfoColor },
    date: { flexShrink: 0 },
    rule: { flexShrink: 1 },
    field: { width: 72 },
    entry: {
      minHeight: 40,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'flex-end',
      gap: 10,
    },
  });
}
