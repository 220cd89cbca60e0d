import { useFocusEffect } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { t } from '../../core/texts/i18n';
import { RailCell } from '../../duo/RailCell';
import { useShopUpdates } from '../../message/useShopUpdates';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { CoreBillEditorStore } from '../editor/CoreBillEditorStore';
import { PendingBillSvc } from './PendingBillSvc';

interface Props {
  store: CoreBillEditorStore;
  navigation: ScreenProps['navigation'];
  isInRail?: boolean;
  onSuspend: () => void;
}

/** Puts a bill aside; the number beside it leads to those that wait. So does an empty bill. */
export const SuspendButton = observer(function SuspendButton(props: Props) {
  const { store, navigation, isInRail, onSuspend } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [count, setCount] = useState(0);
  const [counts] = useState(() => new NewestRequest());
  const { billType } = store;
  const isEmpty = store.isEmpty && !store.isPicking && !store.entryPages.hasGoods;

  const read = useCallback(() => {
    counts.apply(PendingBillSvc.count(billType), setCount).catch(() => undefined);
  }, [counts, billType]);
  // Another device may have taken one up or put one aside.
  useShopUpdates(read);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a bill that was put aside leaves an empty one
  useFocusEffect(useCallback(read, [read, isEmpty]));

  const openList = () => navigation.navigate('BillPendingScreen', { billType });
  // Another device may have put one aside while this bill stood here.
  const handlePress = isEmpty ? openList : onSuspend;
  if (isInRail) {
    return (
      <>
        <RailCell icon="danju-bianji" title={t('suspendBill')} onPress={handlePress} />
        {count ? (
          <RailCell
            icon="daiban-guadan"
            title={t('goToUnhook')}
            label={t('suspendedBills', { num: count })}
            badge={<Text style={[styles.number, styles.badge]}>{count}</Text>}
            onPress={openList}
          />
        ) : null}
      </>
    );
  }
  return (
    <View style={styles.row}>
      {count ? (
        <DebouncedTouchable
          style={styles.count}
          accessibilityRole="button"
          accessibilityLabel={t('suspendedBills', { num: count })}
          onPress={openList}
        >
          <Text style={styles.number}>{count}</Text>
        </DebouncedTouchable>
      ) : null}
      <DebouncedTouchable style={styles.button} accessibilityRole="button" onPress={handlePress}>
        <Text style={styles.title}>{t('suspendBill')}</Text>
      </DebouncedTouchable>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center' },
    count: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
    number: {
      ...text.caption,
      minWidth: 20,
      paddingHorizontal: 5,
      borderRadius: 10,
      overflow: 'hidden',
      textAlign: 'center',
      fontWeight: '600',
      color: colors.qk_primaryButtonColor,
      backgroundColor: colors.qk_depthBgInfoColor,
    },
    badge: { position: 'absolute', top: -8, left: 14 },
    button: { height: 44, paddingRight: 12, paddingLeft: 2, justifyContent: 'center' },
    title: { ...text.label, color: colors.qk_depthBgInfoColor },
  });
}
