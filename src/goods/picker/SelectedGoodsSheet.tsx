import { observer } from 'mobx-react-lite';
import { useContext, useEffect, useState } from 'react';
import {
  ActivityIndicator,
  FlatList,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { EmptyView } from '../../components/list/EmptyView';
import { PopupContext } from '../../components/popup/ModalContainer';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import type { GoodsRow } from '../GoodsRow';
import type { ChosenGoods, CommonGoodsSelectionStore } from './CommonGoodsSelectionStore';
import { GOODS_ROW_HEIGHT, GoodsItemView } from './GoodsItemView';
import { GoodsSelectionContext, useGoodsSelectionStore } from './useGoodsSelectionStore';

/** Heads the ticked goods. */
export const Header = observer(function Header({ onClose }: { onClose: () => void }) {
  const { store } = useGoodsSelectionStore();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.header}>
      <DebouncedTouchable accessibilityRole="button" onPress={() => store.clearAll()}>
        <Text style={styles.button}>{t('clear')}</Text>
      </DebouncedTouchable>
      <Text style={styles.title}>{`${t('alreadySel')}(${store.totalSelected})`}</Text>
      <DebouncedTouchable accessibilityRole="button" onPress={onClose}>
        <Text style={styles.button}>{t('close')}</Text>
      </DebouncedTouchable>
    </View>
  );
});

/** The ticked goods of all searches. They stay listed until the sheet closes, to be ticked again. */
export const SelectedGoodsSheet = observer(function SelectedGoodsSheet(props: {
  store: CommonGoodsSelectionStore;
}) {
  const { store } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const { width, height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const [goods, setGoods] = useState<ChosenGoods[]>();

  useEffect(() => {
    store.goodsWithIds([...store.selectedGoodsMap.values()]).then(setGoods, (error) => {
      showError(error);
      popup.close();
    });
  }, [store, popup]);

  return (
    <GoodsSelectionContext value={store}>
      <View style={[styles.sheet, { width, height: height * 0.7, paddingBottom: bottom }]}>
        <Header onClose={() => popup.close()} />
        {goods ? (
          <FlatList
            data={goods}
            keyExtractor={({ key }) => key}
            getItemLayout={(_data, index) => ({
              ...{ index, length: GOODS_ROW_HEIGHT, offset: GOODS_ROW_HEIGHT * index },
            })}
            ListEmptyComponent={EmptyView}
            renderItem={({ item }) => <GoodsItemView goods={item as unknown as GoodsRow} />}
          />
        ) : (
          <ActivityIndicator style={styles.waiting} />
        )}
      </View>
    </GoodsSelectionContext>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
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
      borderTopLeftRadius: 12,
      borderTopRightRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: texts(theme).name,
    button: { ...texts(theme).link, lineHeight: 44 },
    waiting: { margin: 40 },
  });
}
