import { observer } from 'mobx-react-lite';
import { type ReactNode, useRef, useState } from 'react';
import {
  FlatList,
  type LayoutChangeEvent,
  ScrollView,
  StyleSheet,
  Text,
  TouchableOpacity,
  View,
} from 'react-native';
import { FormFooter } from '../../../components/form/FormFooter';
import { Touchable } from '../../../components/form/Touchable';
import { IconFont } from '../../../components/icons/IconFont';
import { EmptyView } from '../../../components/list/EmptyView';
import { getUrlFromAllByHeight } from '../../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../../components/picture/KZImageView';
import { Toast } from '../../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { useUnsavedWork } from '../../../duo/useUnsavedWork';
import { MOST_PICTURES } from '../../../goods/editor/images/GoodsPictures';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { Photo } from '../../../platform/Photo';
import type { ScanStorageStoreV2 } from '../ScanStorageStoreV2';
import {
  type BatchChoice,
  buildBatchPhotoSelectionIndex,
  createEligibleTargets,
  pictureKey,
} from './batchPhotos';
import { useAlbum } from './useAlbum';

const COLUMNS = 4;

/** Gives pictures to many styles: a tap on a photo gives it to the style that is chosen above. */
export const ScanStorageBatchImageUploadScreen = observer(
  function ScanStorageBatchImageUploadScreen({
    navigation,
    route,
  }: ScreenProps<{ store: ScanStorageStoreV2 }>) {
    const { store } = route.params;
    const styles = withPropsStyles(useTheme(), getStyles);
    const [removed, setRemoved] = useState<readonly string[]>([]);
    // Pictures that were sent earlier may arrive while the page is open.
    const targets = createEligibleTargets(store, removed);
    const [current, setCurrent] = useState(targets[0]?.spuOrigId);
    const [choices, setChoices] = useState<BatchChoice[]>([]);
    const [width, setWidth] = useState(0);
    const { photos, access, unread, loadMore, extend } = useAlbum();
    const isDone = useRef(false);
    const side = Math.floor((width - 12 - COLUMNS * 4) / COLUMNS);
    const { byUri, countsByTarget } = buildBatchPhotoSelectionIndex(targets, choices);
    const target = targets.find(({ spuOrigId }) => spuOrigId === current);
    const hasChanges = () => !isDone.current && choices.length + removed.length > 0;
    const leave = useUnsavedWork({ navigation, route, hasChanges });

    function toggle(asset: Photo) {
      if (!current) return;
      const known = byUri.get(asset.uri)?.choice;
      const others = choices.filter((one) => one !== known);
      if (known?.spuOrigId === current) return setChoices(others);
      if ((countsByTarget.get(current) ?? 0) >= MOST_PICTURES) {
        return Toast.show(t('scanMostPictures', { num: MOST_PICTURES }));
      }
      return setChoices([...others, { asset, spuOrigId: current }]);
    }

    function confirm() {
      const ids = new Set(choices.map(({ spuOrigId }) => spuOrigId));
      const changed = targets.filter(
        ({ spuOrigId, docIds, originalDocIds }) =>
          ids.has(spuOrigId) || docIds.length < originalDocIds.length,
      );
      isDone.current = true;
      store.batchImageUpload.start(changed, choices);
      navigation.goBack();
    }

    return (
      <Page>
        <NavigationHeaderWithRoute
          navigationTitleItem={t('scanBatchPictures')}
          navigationRightItem={t('scanAddPhotos')}
          onRightClickHandler={extend}
          onLeftClickHandler={leave}
        />
        <DuoContentSafeAreaView>
          <View>
            <ScrollView horizontal showsHorizontalScrollIndicator={false} style={styles.tabs}>
              {targets.map(({ spuOrigId, code, name }) => {
                const isCurrent = spuOrigId === current;
                return (
                  <Touchable
                    key={spuOrigId}
                    style={[styles.tab, isCurrent && styles.currentTab]}
                    accessibilityRole="tab"
                    accessibilityLabel={code || name}
                    aria-selected={isCurrent}
                    onPress={() => setCurrent(spuOrigId)}
                  >
                    <Text style={[styles.code, isCurrent && styles.currentText]} numberOfLines={1}>
                      {code || '-'}
                    </Text>
                    <Text style={styles.note}>
                      {`${countsByTarget.get(spuOrigId) ?? 0}/${MOST_PICTURES}`}
                    </Text>
                  </Touchable>
                );
              })}
            </ScrollView>
            {target && countsByTarget.get(target.spuOrigId) ? (
              <ScrollView horizontal style={styles.strip}>
                {target.docIds.map((docId) => (
                  <StripPicture
                    key={docId}
                    source={getUrlFromAllByHeight.docURL(docId)}
                    urls={getUrlFromAllByHeight.originDocURLs(docId)}
                    badge={t('scanStorageBatchImageExisting')}
                    code={target.code}
                    onRemove={() => setRemoved([...removed, pictureKey(target.spuOrigId, docId)])}
                  />
                ))}
                {target.onWay.map(({ key, asset, status }) => (
                  <StripPicture
                    key={key}
                    source={asset.uri}
                    badge={t(
                      status === 'failed'
                        ? 'scanStorageBatchImageUploadFailed'
                        : 'scanStorageBatchImageOnWay',
                    )}
                    isWrong={status === 'failed'}
                  />
                ))}
                {choices
                  .filter(({ spuOrigId }) => spuOrigId === current)
                  .map((choice, index) => (
                    <StripPicture
                      key={choice.asset.id}
                      source={choice.asset.uri}
                      badge={index + 1}
                      code={target.code}
                      onRemove={() => setChoices(choices.filter((one) => one !== choice))}
                    />
                  ))}
              </ScrollView>
            ) : null}
          </View>
          <Page
            onLayout={({ nativeEvent }: LayoutChangeEvent) => setWidth(nativeEvent.layout.width)}
          >
            {side > 0 ? (
              <FlatList
                data={photos}
                numColumns={COLUMNS}
                keyExtractor={({ id }) => id}
                contentContainerStyle={styles.grid}
                onEndReached={loadMore}
                ListEmptyComponent={
                  unread ??
                  (access ? (
                    <EmptyView
                      desc={t(
                        access === 'granted' || access === 'limited'
                          ? 'scanNoPhotos'
                          : 'giveAlbumPre',
                      )}
                    />
                  ) : null)
                }
                renderItem={({ item }) => {
                  const selected = byUri.get(item.uri);
                  const owner = targets.find((one) => one.spuOrigId === selected?.choice.spuOrigId);
                  return (
                    <AlbumPhoto
                      photo={item}
                      side={side}
                      order={selected?.order}
                      owner={owner?.code}
                      isOwn={selected?.choice.spuOrigId === current}
                      onPress={() => toggle(item)}
                    />
                  );
                }}
              />
            ) : null}
          </Page>
          <FormFooter title={t('confirm')} disabled={!hasChanges()} onPress={confirm} />
        </DuoContentSafeAreaView>
      </Page>
    );
  },
);

interface AlbumPhotoProps {
  photo: Photo;
  side: number;
  /** Its place among the photos of the style that gets it. */
  order?: number;
  owner?: string;
  /** The style that gets it is the current one. */
  isOwn: boolean;
  onPress: () => void;
}

function AlbumPhoto({ photo, side, order, owner, isOwn, onPress }: AlbumPhotoProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={styles.photo}
      accessibilityRole="checkbox"
      aria-checked={Boolean(order)}
      onPress={onPress}
    >
      <KZImageView
        style={[styles.picture, { width: side, height: side }]}
        source={photo.uri}
        userInteractionEnabled={false}
      />
      {order ? (
        <View style={[styles.mark, !isOwn && styles.foreign]}>
          <Text style={styles.markText}>{isOwn ? order : '✓'}</Text>
        </View>
      ) : null}
      {owner === undefined ? null : (
        <Text style={[styles.owner, !isOwn && styles.foreign]} numberOfLines={1}>
          {owner}
        </Text>
      )}
    </TouchableOpacity>
  );
}

interface StripPictureProps {
  source: string;
  /** What a tap shows, where it is more than the picture itself. */
  urls?: string[];
  badge: ReactNode;
  isWrong?: boolean;
  code?: string;
  onRemove?: () => void;
}

/** A picture that the current style has, or is to get. */
function StripPicture({ source, urls, badge, isWrong, code, onRemove }: StripPictureProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View>
      <KZImageView style={styles.existing} source={source} urls={urls ?? [source]} />
      <Text style={[styles.badge, isWrong && styles.wrong]} numberOfLines={1}>
        {badge}
      </Text>
      {onRemove ? (
        <Touchable
          style={styles.remove}
          hitSlop={8}
          accessibilityRole="button"
          accessibilityLabel={`${t('delete')} ${code}`}
          onPress={onRemove}
        >
          <IconFont name="ic_close" size={10} color="#FFFFFF" />
        </Touchable>
      ) : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    tabs: { padding: 10 },
    tab: {
      maxWidth: 130,
      alignItems: 'center',
      paddingHorizontal: 12,
      paddingVertical: 6,
      marginRight: 8,
      borderRadius: 8,
      borderWidth: 1,
      borderColor: colors.qk_secondaryBackgroundColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    currentTab: { borderColor: colors.qk_primaryColor },
    code: text.body,
    currentText: { color: colors.qk_primaryColor },
    note: text.caption,
    strip: { paddingHorizontal: 10, paddingBottom: 10 },
    existing: { width: 64, height: 64, marginRight: 8, borderRadius: 6 },
    badge: {
      ...text.caption,
      position: 'absolute',
      left: 0,
      bottom: 0,
      maxWidth: 64,
      paddingHorizontal: 5,
      borderTopRightRadius: 6,
      borderBottomLeftRadius: 6,
      overflow: 'hidden',
      color: '#FFFFFF',
      backgroundColor: '#00000080',
    },
    wrong: { backgroundColor: colors.qk_redColor },
    remove: {
      position: 'absolute',
      top: 2,
      right: 10,
      width: 20,
      height: 20,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 10,
      backgroundColor: '#00000080',
    },
    grid: { padding: 6 },
    photo: { margin: 2 },
    picture: { borderRadius: 4 },
    mark: {
      position: 'absolute',
      top: 4,
      right: 4,
      minWidth: 22,
      height: 22,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 11,
      backgroundColor: colors.qk_primaryColor,
    },
    markText: { ...text.caption, color: '#FFFFFF' },
    foreign: { opacity: 0.6 },
    owner: {
      ...text.caption,
      position: 'absolute',
      left: 0,
      right: 0,
      bottom: 0,
      paddingHorizontal: 4,
      color: '#FFFFFF',
      backgroundColor: '#00000080',
    },
  });
}
