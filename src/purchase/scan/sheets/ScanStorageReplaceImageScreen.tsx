import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { type LayoutChangeEvent, ScrollView, StyleSheet, Text, View } from 'react-native';
import { FormFooter } from '../../../components/form/FormFooter';
import { Touchable } from '../../../components/form/Touchable';
import { IconFont } from '../../../components/icons/IconFont';
import { getUrlFromAllByHeight } from '../../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../../components/picture/KZImageView';
import { uploadPictures } from '../../../components/picture/uploadPictures';
import { showError } from '../../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { useUnsavedWork } from '../../../duo/useUnsavedWork';
import { MOST_PICTURES } from '../../../goods/editor/images/GoodsPictures';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { ScanStorageStoreV2 } from '../ScanStorageStoreV2';
import type { ScanStyle } from '../ScanStyle';

interface Params {
  store: ScanStorageStoreV2;
  style: ScanStyle;
}

const MARGINS = 40;

/** The side of a picture in a grid of three columns. */
export const getImageGridItemWidth = (width: number) => Math.max(0, (width - MARGINS) / 3);

/** The pictures with which a style becomes goods of the shop. */
export const ScanStorageReplaceImageScreen = observer(function ScanStorageReplaceImageScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { store, style } = route.params;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [before] = useState(() => style.docIds);
  const [docIds, setDocIds] = useState(before);
  const [width, setWidth] = useState(0);
  const [isDone] = useState({ current: false });
  const side = getImageGridItemWidth(width);
  const size = { width: side, height: side };
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => !isDone.current && docIds.join() !== before.join(),
  });

  async function add() {
    const added = await uploadPictures({ maxFiles: MOST_PICTURES - docIds.length });
    setDocIds((ids) => [...ids, ...added]);
  }

  function confirm() {
    try {
      store.edits.updateCustomEdit(style.id, { docIds });
      isDone.current = true;
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('Replacing images')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <ScrollView
          onLayout={({ nativeEvent }: LayoutChangeEvent) => setWidth(nativeEvent.layout.width)}
        >
          <View style={styles.head}>
            <Text style={styles.name} numberOfLines={1}>
              {style.name}
            </Text>
            <Text style={styles.note}>{`${docIds.length}/${MOST_PICTURES}`}</Text>
          </View>
          <View style={styles.grid}>
            {docIds.map((id) => (
              <View key={id} style={size}>
                <KZImageView
                  style={[styles.picture, size]}
                  source={getUrlFromAllByHeight.docURLWithWH(id, 360, 360)}
                  urls={getUrlFromAllByHeight.originDocURLs(id)}
                />
                <Touchable
                  style={styles.remove}
                  hitSlop={10}
                  accessibilityRole="button"
                  accessibilityLabel={t('delete')}
                  onPress={() => setDocIds(docIds.filter((one) => one !== id))}
                >
                  <IconFont name="ic_close" size={12} color="#FFFFFF" />
                </Touchable>
              </View>
            ))}
            {docIds.length < MOST_PICTURES ? (
              <Touchable style={[styles.add, size]} accessibilityRole="button" onPress={add}>
                <IconFont name="jia" size={24} color={colors.qk_tertiaryInfoColor} />
                <Text style={styles.note}>{t('Adding images')}</Text>
              </Touchable>
            ) : null}
          </View>
        </ScrollView>
        <FormFooter title={t('confirm')} onPress={confirm} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    head: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 16 },
    name: { ...text.heading, flex: 1 },
    note: text.note,
    grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, paddingHorizontal: 10 },
    picture: { borderRadius: 8 },
    remove: {
      position: 'absolute',
      top: 4,
      right: 4,
      width: 24,
      height: 24,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 12,
      backgroundColor: '#00000080',
    },
    add: {
      alignItems: 'center',
      justifyContent: 'center',
      gap: 6,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
  });
}
