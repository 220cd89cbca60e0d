import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import { FlatList, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DebouncedTouchable } from '../../../components/form/DebouncedTouchable';
import { EmptyView } from '../../../components/list/EmptyView';
import { PopupContext } from '../../../components/popup/ModalContainer';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/i18n';
import { counted } from '../../../core/punctuation';
import type { CommonSelectCouponsStore } from './CommonSelectCouponsStore';
import { CouponsItemCell } from './CouponsItemCell';

/** The chosen coupons, whichever page of the list they stand on. */
export const SelectedCouponsSheet = observer(function SelectedCouponsSheet(props: {
  store: CommonSelectCouponsStore;
}) {
  const { store } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const { width, height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.sheet, { width, height: height * 0.7, paddingBottom: bottom }]}>
      <View style={styles.header}>
        <DebouncedTouchable accessibilityRole="button" onPress={() => store.clearSel()}>
          <Text style={styles.button}>{t('clear')}</Text>
        </DebouncedTouchable>
        <Text style={styles.title}>{t('alreadySel') + counted(store.selectedNum)}</Text>
        <DebouncedTouchable accessibilityRole="button" onPress={() => popup.close()}>
          <Text style={styles.button}>{t('close')}</Text>
        </DebouncedTouchable>
      </View>
      <FlatList
        data={store.selDataSource}
        keyExtractor={({ id }) => String(id)}
        contentContainerStyle={styles.list}
        ListEmptyComponent={EmptyView}
        renderItem={({ item }) => <CouponsItemCell store={store} coupon={item} />}
      />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sheet: {
      maxWidth: 640,
      borderTopLeftRadius: 12,
      borderTopRightRadius: 12,
      overflow: 'hidden',
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    header: {
      height: 44,
      paddingHorizontal: 16,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: text.name,
    button: { ...text.link, lineHeight: 44 },
    list: { flexGrow: 1, gap: 10, padding: 10 },
  });
}
