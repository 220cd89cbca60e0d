import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { Touchable } from '../../components/form/Touchable';
import { Tick } from '../../components/icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import type { CustomerRecordStore } from './CustomerRecordStore';

interface Props {
  store: CustomerRecordStore;
  onEdit: () => void;
  onShowAlreadySel: () => void;
}

/** Below the list while many are ticked. It alone counts them: a tick draws no other row again. */
export const SelectFooter = observer(function SelectFooter(props: Props) {
  const { store, onEdit, onShowAlreadySel } = props;
  const { isSelectedAll, selectCustNum } = store;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.bar, { paddingBottom: 8 + bottom }]}>
      <Touchable
        hitSlop={10}
        style={styles.all}
        accessibilityRole="checkbox"
        aria-checked={isSelectedAll}
        onPress={() => store.toggleItem()}
      >
        <Tick isOn={isSelectedAll} />
        <Text style={styles.text}>{t('selectAll')}</Text>
      </Touchable>
      <Touchable
        hitSlop={10}
        disabled={!selectCustNum}
        accessibilityRole="button"
        onPress={onShowAlreadySel}
      >
        <Text style={[styles.text, selectCustNum > 0 && styles.link]}>
          {`${t('selected')}: ${selectCustNum}`}
        </Text>
      </Touchable>
      <ConfirmButton style={styles.button} text={t('batchOperations')} onClick={onEdit} />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 16,
      paddingHorizontal: 16,
      paddingTop: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    all: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    text: { ...texts(theme).body, color: colors.qk_primaryInfoColor },
    link: { color: colors.qk_primaryColor },
    button: { marginLeft: 'auto', height: 40, paddingHorizontal: 20, borderRadius: 20 },
  });
}
