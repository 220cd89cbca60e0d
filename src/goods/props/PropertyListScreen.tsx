import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { UseGuideView } from '../../components/guide/UseGuideView';
import { RefreshableList } from '../../components/list/RefreshableList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { EventBus } from '../../core/events/EventBus';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { refuseWhileEditedBeside } from '../../duo/DuoContextDraft';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { DuoPropertyView } from './DuoPropertyView';
import { GoodPropsMode, type GoodPropsType } from './GoodPropsType';
import { GoodsPropsItem } from './GoodsPropsItem';
import type { PropsEntry } from './PropsEntry';
import { propertyKinds } from './propertyKinds';
import { propsOf } from './propsOf';

interface Params {
  /** 2 picks an entry for the caller. */
  mode?: number;
  unitId?: number | string;
  onClickCallBack?: (entry: PropsEntry) => void;
}

interface Props extends ScreenProps<Params | undefined> {
  type: GoodPropsType;
}

const PICK = 2;

/** The units, brands, materials or styles of the shop. */
export const PropertyListScreen = observer(function PropertyListScreen(props: Props) {
  const { navigation, route, type } = props;
  const { mode, unitId, onClickCallBack } = route.params ?? {};
  const kind = propertyKinds[type];
  const isPicking = mode === PICK;
  const mayEdit = PermissionSvc.hasPermission(kind.right);
  const styles = withPropsStyles(useTheme(), getStyles);
  const [view] = useState(
    () =>
      new DuoPropertyView({
        route,
        navigation: navigation as never,
        type,
        typeId: type,
        unitId,
        mode: isPicking ? GoodPropsMode.select : GoodPropsMode.edit,
      }),
  );

  const { list, renew } = useReading(() => view.reload(), { subject: view.flag });

  useEffect(() => {
    view.mount();
    EventBus.on(`SYNC_DICT_${type}`, renew);
    return () => {
      EventBus.off(`SYNC_DICT_${type}`, renew);
      view.dispose();
    };
  }, [view, type, renew]);

  function press(entry: PropsEntry) {
    if (isPicking) {
      onClickCallBack?.(entry);
      navigation.goBack();
      return;
    }
    if (mayEdit) navigation.navigate(kind.editor, { mode: 'edit', item: entry });
    else Toast.show(t(kind.refusal));
  }

  function toggle({ id, flag }: PropsEntry) {
    if (refuseWhileEditedBeside(route.key)) return;
    if (mayEdit) stores.goodPropsStore.switchEntry(type, id, flag !== 1);
    else Toast.show(t(kind.refusal));
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(kind.title)}
        enableBackToHome={isPicking ? 'ask' : 'always'}
        navigationRightItem={mayEdit && !isPicking ? t('add') : undefined}
        onRightClickHandler={() => navigation.navigate(kind.editor, { mode: 'add' })}
      />
      <DuoContentSafeAreaView>
        <UseGuideView
          title={t('swipeLeftToStop')}
          storageKey="goodsProps"
          rowCount={isPicking ? 0 : view.list.length}
        />
        <View style={styles.search}>
          <SearchView
            hint={t('searchByPropsName')}
            onTextChange={(text) => view.setFilterText(text)}
          />
        </View>
        {isPicking ? null : (
          <FormSwitchCell
            title={t(kind.showStopped)}
            value={view.flag}
            onValueChange={(isShown) => view.setFlag(isShown)}
          />
        )}
        <RefreshableList
          data={view.list}
          extraData={view.filterTxt}
          estimatedItemSize={50}
          keyExtractor={({ id }: PropsEntry) => String(id)}
          {...list}
          ItemSeparatorComponent={SeparatorLine}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item }: { item: PropsEntry }) => (
            <GoodsPropsItem
              title={item.codeName}
              keywords={[view.filterTxt]}
              numberOfGoods={item.dresSpuCount}
              isDisable={item.flag !== 1}
              isDefault={propsOf(item).isDef === '1'}
              onDisableStatusChanged={isPicking ? undefined : () => toggle(item)}
              onItemClick={() => press(item)}
            />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    search: { backgroundColor: colors.qk_secondaryBackgroundColor },
  });
}
