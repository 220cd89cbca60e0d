import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { ListFilters } from '../../components/filter/ListFilters';
import { HighlightText } from '../../components/form/HighlightText';
import { PagedList } from '../../components/list/PagedList';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { loadInBackground } from '../../core/loading/loadAgain';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { editorRights } from '../editor/goodsRights';
import type { GoodsRow } from '../GoodsRow';
import { salePriceText } from '../prices/salePriceOf';
import { SerGoodsListStore } from './SerGoodsListStore';

const PICTURE_SIZE = 56;
const ROW_HEIGHT = 80;

/** The shop's services: found by name, code or class, added and changed. */
export const ServiceGoodsScreen = observer(function ServiceGoodsScreen({
  navigation,
  route,
}: ScreenProps<{ onSelect?: (service: GoodsRow) => void } | undefined>) {
  const onSelect = route.params?.onSelect;
  const [store] = useState(() => new SerGoodsListStore());

  useEffect(() => {
    loadInBackground(() => store.loadClasses());
    const follow = () => store.reload().catch(() => undefined);
    return EventBus.on(EventTypes.REFRESH_GOODS_LIST, follow);
  }, [store]);

  function add() {
    if (PermissionSvc.hasPermissionAndShowMessage(Features.goods.add)) {
      navigation.navigate('SerGoodsEditScreen');
    }
  }

  function open(service: GoodsRow) {
    const { id: goodsId } = service;
    if (onSelect) {
      onSelect(service);
      navigation.goBack();
    } else if (editorRights.some(PermissionSvc.hasPermission)) {
      navigation.navigate('SerGoodsEditScreen', { goodsId });
    } else Toast.show(PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE);
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('serviceGoods')}
        navigationRightItem={t('add')}
        onRightClickHandler={add}
      />
      <DuoContentSafeAreaView>
        <ListFilters
          store={store}
          navigation={navigation}
          hint={t('searchServices')}
          showScan={false}
        />
        <PagedList
          store={store}
          estimatedItemSize={ROW_HEIGHT}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item }) => <ServiceRow service={item} onPress={() => open(item)} />}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function ServiceRow({ service, onPress }: { service: GoodsRow; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, code, docId, matchedTokens } = service;
  const [cover] = docId?.split(',') ?? [];
  return (
    <TouchableOpacity
      style={styles.row}
      accessibilityRole="button"
      accessibilityLabel={`${name} ${code}`}
      onPress={onPress}
    >
      <KZImageView
        name={name}
        style={styles.picture}
        source={getUrlFromAllByHeight.docURLWithWH(cover, PICTURE_SIZE, PICTURE_SIZE)}
        userInteractionEnabled={false}
      />
      <View style={styles.texts}>
        <HighlightText style={styles.name} numberOfLines={1} text={name} keywords={matchedTokens} />
        <HighlightText style={styles.note} numberOfLines={1} text={code} keywords={matchedTokens} />
      </View>
      <Text style={styles.price}>{salePriceText(service)}</Text>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      height: ROW_HEIGHT,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 15,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: PICTURE_SIZE, height: PICTURE_SIZE },
    texts: { flex: 1, gap: 4 },
    name: text.name,
    note: text.note,
    price: text.amount,
  });
}
