/*
 * Shows the goods code template in use above a paged list of those that can be chosen. A
 * GoodsCodeTagPrintStore made for this screen loads both and starts or stops the use of a
 * template; the screen observes it and draws itself again on changes. Rights and the shop's
 * settings decide which handlers the rows get. Failures of the actions started here end in
 * showError, so the screen stays usable.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { EmptyView } from '../../components/list/EmptyView';
import { UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { PagedList } from '../../components/list/PagedList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { CodeTemplate } from '../labelTemplates';
import { GoodsCodeTagPrintStore } from './GoodsCodeTagPrintStore';
import { GoodsCodeTemplateRow } from './GoodsCodeTemplateRow';

/**
 * Defined outside the screen, so that it stays the same component from one drawing to the next and
 * the list needn't mount its separators anew.
 */
const Gap = () => <SeparatorLine height={10} transparent />;

/** Chooses by which template labels of goods codes are printed. */
export const GoodsCodeTagPrintScreen = observer(function GoodsCodeTagPrintScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The function runs on the first drawing only, so the store and its loaded pages last as long as
  // the screen is mounted.
  const [store] = useState(() => new GoodsCodeTagPrintStore());
  const { currentTemplate } = store;
  const mayChoose = PermissionSvc.hasPermission(Features.tagPrint.update);
  const { makesGoodsCodeTemplates } = stores.commonStore;
  // Adding needs both: a shop that makes such templates itself and a user with the right to add.
  // Editing is decided apart from this, by the right to update.
  const canAdd = makesGoodsCodeTemplates && PermissionSvc.hasPermission(Features.tagPrint.add);

  useEffect(() => {
    track('UA_PZM_TAG_PRINT', { step: '模版列表' });
    // Loads the template in use only. The list below gets the store itself and is not waited for
    // here.
    store.loadCurrent().catch(showError);
  }, [store]);

  const use = (template: CodeTemplate) =>
    withLoading(() => store.startUsing(template)).catch(showError);

  // The method is handed over without its object, so stopUsing has to be bound to the store.
  const stop = () => withLoading(store.stopUsing).catch(showError);
  // Without an id the editor opens for a new template, which is what the header's button does; a
  // row passes its own id.
  const open = (id?: number) =>
    navigation.navigate('GoodsCodeTemplateEditScreen', {
      id,
      // The editor calls this after saving, so that the list doesn't go on showing the template as
      // it was before.
      onSaved: () => store.readAnew().catch(showError),
    });
  // Undefined also takes away the stopping, since the row in use gets onEdit && stop. Somebody
  // with the right to update in a shop that doesn't make templates can therefore start using one,
  // but neither edit nor stop it here.
  const onEdit =
    makesGoodsCodeTemplates && mayChoose ? ({ id }: CodeTemplate) => open(id) : undefined;

  // If commonStore has a template id but the store has no template for it, the placeholder is
  // shown, because "none in use" would be wrong. Likewise the list says that it is empty only once
  // isNoMoreData is set, not while pages may still come.
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('goodsCodeLabels')}
        navigationRightItems={canAdd ? [t('add')] : []}
        onRightItemsClickHandler={() => open()}
      />
      <DuoContentSafeAreaView>
        <Text style={styles.title}>{t('useTemplateNow')}</Text>
        {currentTemplate ? (
          <View style={styles.current}>
            <GoodsCodeTemplateRow
              item={currentTemplate}
              onEdit={onEdit}
              onStartUsing={use}
              onStopUsing={onEdit && stop}
              canStartUsing={false}
              isUsing
            />
          </View>
        ) : (
          <Text style={styles.none}>
            {stores.commonStore.pzCodeTemplateId ? UNKNOWN_SUM : t('noTemplateInUse')}
          </Text>
        )}
        <Text style={styles.title}>{t('barCodeTemplate')}</Text>
        <View style={styles.list}>
          <PagedList
            store={store}
            numColumns={2}
            columnWrapperStyle={styles.columns}
            showsVerticalScrollIndicator={false}
            ItemSeparatorComponent={Gap}
            {...(store.isNoMoreData && {
              ListEmptyComponent: (
                <EmptyView
                  emptyViewType="NOPRTEM"
                  desc={t(canAdd ? 'noCodeTemplatesYet' : 'noPrintTemplate')}
                />
              ),
            })}
            renderItem={({ item }) => (
              <GoodsCodeTemplateRow
                item={item}
                onEdit={onEdit}
                onStartUsing={use}
                canStartUsing={mayChoose && item.id !== currentTemplate?.id}
                isUsing={item.id === currentTemplate?.id}
              />
            )}
          />
        </View>
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  // The margins stand after the spread text styles, so they win should the theme bring its own.
  const text = texts(theme);
  return StyleSheet.create({
    title: { ...text.heading, margin: 16 },
    current: { paddingHorizontal: 16 },
    none: { ...text.body, marginHorizontal: 16 },
    list: { flex: 1, paddingHorizontal: 16 },
    columns: { justifyContent: 'space-between' },
  });
}
