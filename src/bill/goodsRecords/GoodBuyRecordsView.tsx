import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import {
  ScrollView,
  StyleSheet,
  Text,
  TouchableOpacity,
  useWindowDimensions,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { BackPress } from '../../components/popup/BackPress';
import { ModalContainer } from '../../components/popup/ModalContainer';
import { showError } from '../../components/popup/showError';
import { useOverlay } from '../../components/popup/useOverlay';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { BuyRecordList } from './BuyRecordList';
import type { GoodBuyRecordsBaseStore, ShopChoice } from './GoodBuyRecordsBaseStore';

interface Props {
  visible: boolean;
  onDismiss: () => void;
  store: GoodBuyRecordsBaseStore;
}

const TOP = 143;
const MAX_WIDTH = 640;

/** The sheet with the earlier bills of a style. */
export function GoodBuyRecordsView({ visible, onDismiss, store }: Props) {
  useEffect(() => {
    store.loadShopList();
  }, [store]);
  useOverlay(
    visible ? (
      <ModalContainer containerStyle={layout} onModalDidHidden={onDismiss}>
        <Sheet store={store} />
      </ModalContainer>
    ) : undefined,
    onDismiss,
  );
  return null;
}

const layout = { justifyContent: 'flex-end', backgroundColor: 'rgba(0, 0, 0, 0.3)' } as const;

const Sheet = observer(function Sheet({ store }: { store: GoodBuyRecordsBaseStore }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { width, height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const size = { width: Math.min(width, MAX_WIDTH), height: height - TOP, paddingBottom: bottom };

  function choose({ id }: ShopChoice) {
    store.selectedShop(id);
    store.setIsShowSelectShop(false);
    store.reload().catch(showError);
  }

  if (store.isShowSelectShop) {
    return (
      <View style={[styles.sheet, size]}>
        <ShopPicker store={store} onChoose={choose} />
      </View>
    );
  }
  return (
    <View style={[styles.sheet, size]}>
      {store.getShopHidden() ? null : (
        <TouchableOpacity
          style={styles.bar}
          accessibilityRole="button"
          onPress={() => store.setIsShowSelectShop(true)}
        >
          <Text style={styles.caption}>{store.getShopDesc()}</Text>
          <Text style={styles.text}>{store.currentShopItem?.name}</Text>
          <IconFont name="ic_arrow_10" size={12} color={colors.qk_tertiaryInfoColor} />
        </TouchableOpacity>
      )}
      <BuyRecordList store={store} />
    </View>
  );
});

interface ShopPickerProps {
  store: GoodBuyRecordsBaseStore;
  onChoose: (shop: ShopChoice) => void;
}

const ShopPicker = observer(function ShopPicker({ store, onChoose }: ShopPickerProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const goBack = () => store.setIsShowSelectShop(false);
  return (
    <>
      <BackPress onBack={goBack} />
      <View style={styles.bar}>
        <Touchable
          hitSlop={10}
          accessibilityRole="button"
          accessibilityLabel={t('back')}
          onPress={goBack}
        >
          <IconFont name="ic_back" size={18} color={colors.qk_primaryInfoColor} />
        </Touchable>
        <Text style={styles.title}>{t('chooseNamed', { name: store.getShopDesc() })}</Text>
      </View>
      <SeparatorLine />
      <ScrollView>
        {store.shopList.map((shop) => (
          <View key={shop.id}>
            <TouchableOpacity
              style={styles.bar}
              accessibilityRole="button"
              onPress={() => onChoose(shop)}
            >
              <Text style={styles.shop}>{shop.name}</Text>
              <IconFont name="ic_arrow_10" size={12} color={colors.qk_tertiaryInfoColor} />
            </TouchableOpacity>
            <SeparatorLine />
          </View>
        ))}
      </ScrollView>
    </>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const roles = texts(theme);
  const text = roles.body;
  const caption = { ...roles.value, flex: 1 };
  return StyleSheet.create({
    sheet: { backgroundColor: colors.qk_popupPrimaryBackgroundColor },
    bar: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 16,
    },
    caption: { ...caption, fontWeight: '600' },
    shop: caption,
    // As wide at the right as the back button at the left.
    title: { ...caption, fontWeight: '600', textAlign: 'center', marginRight: 26 },
    text,
  });
}
