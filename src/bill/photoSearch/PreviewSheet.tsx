import { observer } from 'mobx-react-lite';
import { FlatList, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconFont } from '../../components/icons/IconFont';
import { EmptyView } from '../../components/list/EmptyView';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { PopupHost } from '../../components/popup/PopupHost';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { FontType } from '../../components/theme/FontType';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { AddGoodsByImageStore, FoundGoods } from './AddGoodsByImageStore';

const COLUMNS = 3;
const PICTURE_SIZE = 120;
const SHEET_HEIGHT = 0.8;

interface Props {
  store: AddGoodsByImageStore;
  onItemPress: (item: FoundGoods) => void;
  style?: StyleProp<ViewStyle>;
}

/** What was found, over the camera. */
export function PreviewSheet({ store, onItemPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { width, height } = useLayout();
  const { bottom } = useSafeAreaInsets();
  const size = { width, height: height * SHEET_HEIGHT, paddingBottom: bottom };
  return (
    <View style={[styles.sheet, size]}>
      <PreviewHeader showHideBtn onHide={() => PopupHost.hide()} />
      <PreviewView style={styles.grid} store={store} onItemPress={onItemPress} />
    </View>
  );
}

export function PreviewHeader(props: { onHide?: () => void; showHideBtn?: boolean }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.header}>
      <Text style={styles.title}>{t('recognitionResult')}</Text>
      {props.showHideBtn ? (
        <DebouncedTouchable
          style={styles.close}
          accessibilityRole="button"
          accessibilityLabel={t('close')}
          onPress={props.onHide}
        >
          <IconFont name="ic_close" size={20} color="#999999" />
        </DebouncedTouchable>
      ) : null}
    </View>
  );
}

export const PreviewView = observer(function PreviewView({ style, store, onItemPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <FlatList
      style={style}
      contentContainerStyle={styles.content}
      numColumns={COLUMNS}
      data={store.dataSource.slice()}
      keyExtractor={({ tenantSpuId }) => String(tenantSpuId)}
      ListEmptyComponent={store.hasSearched && !store.isSearching ? EmptyView : null}
      renderItem={({ item }) => (
        <MatchItemView item={item} style={styles.cell} onItemPress={onItemPress} />
      )}
    />
  );
});

interface MatchProps {
  item: FoundGoods;
  style?: StyleProp<ViewStyle>;
  onItemPress: (item: FoundGoods) => void;
}

/** Goods that look like the photo; a tap takes them. */
export function MatchItemView({ item, style, onItemPress }: MatchProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, code, docId } = item.localGoodsItem;
  const [cover] = docId?.split(',') ?? [];
  return (
    <View style={style}>
      <DebouncedTouchable
        style={styles.card}
        accessibilityRole="button"
        accessibilityLabel={`${name} ${code}`}
        onPress={() => onItemPress(item)}
      >
        <KZImageView
          name={name}
          style={styles.picture}
          source={getUrlFromAllByHeight.docURLWithWH(cover, PICTURE_SIZE, PICTURE_SIZE)}
          userInteractionEnabled={false}
        />
        <Text style={styles.name} numberOfLines={1}>
          {name}
        </Text>
        <Text style={styles.code} numberOfLines={1}>
          {code}
        </Text>
      </DebouncedTouchable>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sheet: {
      overflow: 'hidden',
      borderTopLeftRadius: 14,
      borderTopRightRadius: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    header: { height: 44, alignItems: 'center', justifyContent: 'center' },
    title: {
      fontSize: ScreenScale.font(FontType.primaryTitle),
      fontWeight: '500',
      color: colors.qk_primaryInfoColor,
    },
    close: {
      position: 'absolute',
      right: 0,
      width: 44,
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
    },
    grid: { flex: 1 },
    content: { flexGrow: 1, paddingLeft: 10 },
    cell: { width: `${100 / COLUMNS}%`, aspectRatio: 28 / 39, paddingRight: 10, paddingBottom: 10 },
    card: { flex: 1, gap: 3 },
    picture: { flex: 1, width: '100%', borderRadius: 6 },
    name: { ...text.note, color: colors.qk_primaryInfoColor },
    code: text.caption,
  });
}
