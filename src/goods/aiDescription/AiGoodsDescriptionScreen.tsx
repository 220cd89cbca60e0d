/*
 * Shows the texts written for a set of goods as cards that can be corrected and then given to the
 * goods, one at a time or all together. The route brings only the ids; GoodsPreviewStore reads the
 * texts and holds them along with every correction. Typing changes the entry in the store, and
 * apply sends it to the server. The page asks the same store whether corrections would be lost
 * when the user leaves. Until there are entries, the page shows a waiting note, an empty view or
 * whatever the reading hook returns.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { FormScroll } from '../../components/form/FormScroll';
import { plainField } from '../../components/form/plainField';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { EmptyView } from '../../components/list/EmptyView';
import { useReading } from '../../components/list/useReading';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type DescriptionEntry, GoodsPreviewStore } from './GoodsPreviewStore';

/**
 * One number serves both the size asked of docURLWithWH and the size in the styles, so the two
 * stay equal.
 */
const PICTURE_SIZE = 50;
const MOST_CHARACTERS = 400;
/**
 * The list starts at 0.45 of this height, 160 * 0.45 = 72, so the first card lies over the lower
 * part of the banner. The banner is positioned absolutely and takes no room itself.
 */
const BANNER_HEIGHT = 160;

/** Texts written for the ticked goods: read, corrected, and given to the goods. */
export const AiGoodsDescriptionScreen = observer(function AiGoodsDescriptionScreen({
  navigation,
  route,
}: ScreenProps<{ spuIds: string }>) {
  const { spuIds } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { colors } = useTheme();
  // The initializer runs once per mounted page, so corrections survive later renders. A store made
  // directly in the body would be replaced at each render.
  const [store] = useState(() => new GoodsPreviewStore());
  // A ref changes at once, without a render, so a second tap in the same moment already sees it.
  // State would still hold the old value in that closure.
  const isSaving = useRef(false);
  // `hasChanges` is passed as a function, so it looks at the store when it is called and not when
  // the page was rendered.
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  // The store sets `isLoaded` only after a successful read. A failed one therefore leaves it
  // false, and `unread` is what keeps the waiting note from showing then.
  const { read, unread } = useReading(() => store.genAiIntelligentDesc(spuIds), {
    subject: spuIds,
  });

  // With an entry it gives one goods its text and stays on the page; without one it gives all of
  // them and goes back. The lock covers both, so applying all can't start while a single card is
  // being saved.
  async function apply(entry?: DescriptionEntry) {
    if (isSaving.current) return;
    isSaving.current = true;
    try {
      // The store marks entries as unchanged only once the server has taken them. After a failure
      // they still count as unsaved, the usage record and the toast are skipped, and the page
      // stays open.
      await withLoading(() => store.saveAiIntelligentDesc(entry));
      track('UA_AI_DESC_APPLY', { type: entry ? '单个' : '全部' });
      Toast.show(t('applySuccessful'));
      if (!entry) navigation.goBack();
    } catch (error) {
      showError(error);
    } finally {
      // Released after failures too; otherwise one error would block every later attempt on this
      // page.
      isSaving.current = false;
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('aiIntelligentDescription')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <LinearGradient {...colors.chromeColor} style={styles.banner} />
        {store.dataSource.length ? (
          <>
            <FormScroll contentContainerStyle={styles.list}>
              {store.dataSource.map((entry) => (
                <Card key={entry.id} store={store} entry={entry} onApply={() => apply(entry)} />
              ))}
            </FormScroll>
            <FormFooter text={t('applyAll')} onClick={() => apply()} />
          </>
        ) : (
          <View style={styles.empty}>
            {unread}
            {store.isLoaded && !unread ? <EmptyView containReload onReloadHandler={read} /> : null}
            {store.isLoaded || unread ? null : (
              <>
                <IconFont name="ic_ai" size={64} color={colors.qk_tertiaryInfoColor} />
                <Text style={styles.note}>{t('aiDescriptionGenerating')}</Text>
              </>
            )}
          </View>
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface CardProps {
  store: GoodsPreviewStore;
  entry: DescriptionEntry;
  onApply: () => void;
}

/**
 * Being an observer of its own, a card renders again when its entry changes, so typing doesn't
 * need the whole list to render. The field edits `imgTxt`, while the finished view shows
 * `textLines`, which dealDataSource derives again on save. That save is local and closes the
 * editors of all cards; only apply reaches the server. Applying during an edit sends what has been
 * typed so far, since each keystroke is already in the entry.
 */
const Card = observer(function Card({ store, entry, onApply }: CardProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, code, docId, imgTxt, textLines, edit } = entry;
  // `docId` may join several pictures: "7,9" gives "7" as the cover, while both go into `urls`.
  // Without a `docId` the cover is undefined.
  const [cover] = docId?.split(',') ?? [];
  // The first line is shown as a plain paragraph and the others as points with bullets. Splitting
  // a text gives at least one line, so `first` is a string even for an empty description.
  const [first, ...others] = textLines;
  return (
    <View style={styles.card}>
      <View style={styles.row}>
        <KZImageView
          name={name}
          style={styles.picture}
          source={getUrlFromAllByHeight.docURLWithWH(cover, PICTURE_SIZE, PICTURE_SIZE)}
          urls={docId?.split(',').map((id) => getUrlFromAllByHeight.docURL(id))}
        />
        <View style={styles.names}>
          <Text style={styles.name} numberOfLines={1}>
            {name ?? ''}
          </Text>
          <Text style={styles.note}>{code}</Text>
        </View>
        <TextButton title={t('apply')} onPress={onApply} />
      </View>
      <View style={styles.panel}>
        <View style={styles.row}>
          <Text style={styles.badge}>{t('aiIntelligentDescription')}</Text>
          {edit ? (
            <TextButton title={t('save')} onPress={() => store.dealDataSource()} />
          ) : (
            <TextButton title={t('edit')} onPress={() => store.edit(entry)} />
          )}
        </View>
        {edit ? (
          <TextInput
            style={styles.field}
            multiline
            autoFocus
            accessibilityLabel={t('aiIntelligentDescription')}
            maxLength={MOST_CHARACTERS}
            value={imgTxt ?? ''}
            onChangeText={(text) => store.type(entry, text)}
          />
        ) : (
          <>
            <Text style={styles.text}>{first}</Text>
            {others.map((line, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the same line may occur twice
              <View key={index} style={styles.point}>
                <View style={styles.bullet} />
                <Text style={[styles.text, styles.names]}>{line}</Text>
              </View>
            ))}
          </>
        )}
      </View>
    </View>
  );
});

/**
 * The hit slop widens the touch area by 10 on each side, because the text alone is a small target.
 */
function TextButton({ title, onPress }: { title: string; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable hitSlop={10} accessibilityRole="button" onPress={onPress}>
      <Text style={styles.link}>{title}</Text>
    </Touchable>
  );
}

/**
 * Shared by the page, the cards and the text buttons. `names` only stretches its element, which is
 * why the lines beside a bullet use it too: they take the remaining width and wrap there.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    banner: { position: 'absolute', top: 0, left: 0, right: 0, height: BANNER_HEIGHT },
    list: { gap: 10, padding: 12, paddingTop: BANNER_HEIGHT * 0.45 },
    empty: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12 },
    card: {
      gap: 12,
      padding: 14,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    picture: { width: PICTURE_SIZE, height: PICTURE_SIZE, borderRadius: 4 },
    names: { flex: 1 },
    name: text.name,
    note: text.note,
    link: { ...text.body, color: colors.qk_primaryColor },
    panel: { gap: 8, padding: 12, borderRadius: 6, backgroundColor: colors.qk_primaryFillColor },
    badge: { ...text.note, flex: 1, fontWeight: '600', color: colors.qk_primaryColor },
    text: { ...text.body, color: colors.qk_primaryInfoColor },
    field: {
      ...text.body,
      ...plainField,
      minHeight: 96,
      textAlignVertical: 'top',
      color: colors.qk_primaryInfoColor,
    },
    point: { flexDirection: 'row', alignItems: 'flex-start', gap: 8, paddingLeft: 8 },
    bullet: { width: 5, height: 5, marginTop: 8, backgroundColor: colors.qk_tertiaryInfoColor },
  });
}
