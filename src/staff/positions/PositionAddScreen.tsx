import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { EmptyView } from '../../components/list/EmptyView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { FunctionRights } from './FunctionRights';
import { PositionAddStore } from './PositionAddStore';
import type { PositionManageStore } from './PositionManageStore';
import { RoleParamsView } from './RoleParamsView';
import type { Position } from './roleApi';

interface Params {
  mode: 'add' | 'edit';
  item?: Position;
  store: PositionManageStore;
}

/** Adds a position or changes one: its name, and what its holders may do and see. */
export const PositionAddScreen = observer(function PositionAddScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { mode, item, store: positions } = route.params;
  const isEdit = mode === 'edit';
  const [store] = useState(() => new PositionAddStore(positions, isEdit ? item : undefined));
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });
  const isSaving = useRef(false);

  const load = useCallback(() => store.load().catch(showError), [store]);
  useEffect(() => {
    load();
  }, [load]);

  async function save() {
    if (isSaving.current) return;
    if (!store.name.trim()) return Toast.show(t('inputPositionName'));
    if (!store.canSave) return Toast.show(t('rightsNotLoaded'));
    isSaving.current = true;
    try {
      const message = t('generalPerChangeForceOfflineTip');
      const asks = isEdit && store.hasGeneralPermissionChanged();
      if (asks && !(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
      await withLoading(store.updateOrCreatePosition);
      Toast.show(t('saveSuccess'));
      stores.quickFuncStore?.loadFavorites();
      navigation.goBack();
    } catch (error) {
      showError(error as Error);
    } finally {
      isSaving.current = false;
    }
  }

  async function switchUse(isInUse: boolean) {
    try {
      await withLoading(() => store.switchUse(isInUse));
      Toast.show(t(isInUse ? 'openSuccess' : 'stopSuccess'));
    } catch (error) {
      showError(error as Error);
    }
  }

  async function reset() {
    const isPreset = Number(store.position?.sysFlag) === 1;
    const question = {
      title: t('reset'),
      message: t(isPreset ? 'isResetPosDefaultConfig' : 'takesAllFunctions'),
    };
    if (!(await asyncConfirmAlert({ ...question, showCancelBtn: true }))) return;
    await withLoading(store.resetFunctions).catch(showError);
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('positionManagement')}
        navigationRightItem={t('save')}
        onRightClickHandler={save}
        onLeftClickHandler={leave}
        enableBackToHome="ask"
      />
      <DuoContentSafeAreaView>
        <SeparatorLine height={10} transparent />
        <FormEditorCell
          required
          title={t('positionName')}
          placeholder={t('inputName')}
          value={store.name}
          maxLength={50}
          onValueChange={store.setName}
        />
        {isEdit && store.maySwitchUse ? (
          <FormSwitchCell title={t('isInUse')} value={store.flag === 1} onValueChange={switchUse} />
        ) : null}
        {store.hasRights ? (
          <Rights
            store={store}
            onReload={load}
            onReset={isEdit && store.isWithinOwn ? reset : undefined}
          />
        ) : null}
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface RightsProps {
  store: PositionAddStore;
  onReload: () => void;
  onReset?: () => void;
}

const Rights = observer(function Rights({ store, onReload, onReset }: RightsProps) {
  const [tab, setTab] = useState(0);
  if (store.loading === 'failed') {
    return <EmptyView desc={t('rightsNotLoaded')} containReload onReloadHandler={onReload} />;
  }
  if (!store.loading) return null;
  const tabs = [
    { key: 'permission', item: { title: t('positionPre') } },
    { key: 'general', item: { title: t('generalPer') } },
    { key: 'param', item: { title: t('positionParam') } },
  ];
  return (
    <View style={styles.rights}>
      <TabsView items={tabs} activeItemIndex={tab} onTabItemClick={setTab} />
      {tab === 0 ? <FunctionRights store={store} onReset={onReset} /> : null}
      {tab === 1 ? <GeneralRights store={store} /> : null}
      {tab === 2 ? <RoleParamsView store={store.params} /> : null}
    </View>
  );
});

const GeneralRights = observer(function GeneralRights({ store }: { store: PositionAddStore }) {
  return (
    <ScrollView>
      <SeparatorLine height={10} transparent />
      {store.offeredFigures.map(({ key, name, value }) => (
        <View key={key}>
          <FormSwitchCell
            title={t(name)}
            value={value}
            onValueChange={(isOn) => store.setGeneral(key, isOn)}
          />
          <SeparatorLine />
        </View>
      ))}
    </ScrollView>
  );
});

const styles = StyleSheet.create({
  rights: { flex: 1, marginTop: 10 },
});
