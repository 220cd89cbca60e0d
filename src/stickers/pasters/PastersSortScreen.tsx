/*
 * Lets someone add, remove and reorder a sticker's functions before saving them together. The hook
 * useFunctionSort supplies the store, the saving and the leaving; this screen just draws the
 * store's two lists and passes presses on. Added functions are the sortable items, while those
 * that can be added stand in the list's footer, out of reach of dragging. Being an observer, the
 * screen follows the store when a function moves from one list to the other.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont } from '../../components/icons/IconFont';
import { SortableList } from '../../components/list/SortableList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useFunctionSort } from '../useFunctionSort';
import { PasterSortCell } from './PasterSortCell';

/** Chooses a sticker's functions, and puts them in order. */
export const PastersSortScreen = observer(function PastersSortScreen(
  props: ScreenProps<{ code: string }>,
) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // There may be no store yet, and then the emptiness takes the place of list and save button.
  const { store, emptiness, leave, save } = useFunctionSort(props);
  // The hint on dragging needs at least two added functions, as one alone can't be reordered. A
  // type is its own key, so it may stand only once in each list. The store's sort, add and remove
  // are passed bare and must work without the store in front.
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('stickerSortTitle')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        {store ? (
          <>
            {store.types.length > 1 ? (
              <View style={styles.tips}>
                <Text style={styles.tipsText}>{t('longPressDragForSort')}</Text>
              </View>
            ) : null}
            <SortableList
              items={store.types}
              itemKey={(type) => type}
              onSort={store.sort}
              header={<Text style={styles.section}>{t('stickerAdded')}</Text>}
              renderItem={(type) => (
                <PasterSortCell type={type} isAdded onPress={store.remove}>
                  <IconFont {...IconConfigs.drag} />
                </PasterSortCell>
              )}
              footer={
                <>
                  {store.addable.length ? (
                    <Text style={styles.section}>{t('stickerAddable')}</Text>
                  ) : null}
                  {store.addable.map((type) => (
                    <PasterSortCell key={type} type={type} isAdded={false} onPress={store.add} />
                  ))}
                </>
              }
            />
            <FormFooter text={t('save')} onClick={save} />
          </>
        ) : (
          emptiness
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The section style serves both titles, the one in the header and the one in the footer, so they
  // stay alike.
  return StyleSheet.create({
    tips: {
      minHeight: 30,
      justifyContent: 'center',
      paddingHorizontal: 20,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
    tipsText: { ...text.note, color: colors.qk_secondaryInfoColor },
    section: { ...text.body, paddingTop: 22, paddingBottom: 8, paddingHorizontal: 20 },
  });
}
