import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { FormFooter } from '../../components/form/FormFooter';
import { FormScroll } from '../../components/form/FormScroll';
import { Touchable } from '../../components/form/Touchable';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { IconFont } from '../../components/icons/IconFont';
import { EmptyView } from '../../components/list/EmptyView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useRenewal } from '../../components/list/useRenewal';
import { WaitingSign } from '../../components/list/WaitingSign';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { BusinessParamKeys } from '../../core/parameters/BusinessParamKeys';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import { KZMessageType } from '../../message/KZMessageType';
import { pushMessageCenter } from '../../message/pushMessageCenter';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { FittingText } from '../../platform/FittingText';
import { CheckBox } from './CheckBox';
import { GoodsChoosers } from './GoodsChoosers';
import type { Prices, SkuBarcode } from './GoodsDetail';
import { GoodsEditRow } from './GoodsEditRow';
import {
  type GoodsEditParams,
  GoodsEditStore,
  type GoodsEditType,
  type UpstreamGoodsQuery,
} from './GoodsEditStore';
import type { GoodsItemConfigModel } from './GoodsItemConfigModel';
import { GoodsSaveFlow, type SaveFlowParams } from './GoodsSaveFlow';
import { goodsDraft } from './goodsDraft';
import type { StockChange } from './stock/GoodsStock';

/** With a wholesaler's goods, where they are taken into stock. */
interface Params extends GoodsEditParams, SaveFlowParams, UpstreamGoodsQuery {
  /** The page stands inside another one, which has the header. */
  hideNav?: boolean;
  pricesData?: Prices;
  wrSpuBarcodes?: SkuBarcode[];
}

const TITLES: Record<GoodsEditType, TextKey> = {
  add: 'addNewGoods',
  edit: 'goodsEdit',
  check: 'goodsDetail',
};

function load(store: GoodsEditStore, params: Params) {
  const { chainUniCode, chainSkuIds, suppId, purPrice } = params;
  const { chainSpuId, tenantSpuId, coverFlag, pricesData, wrSpuBarcodes } = params;
  if (!store.handBack.isWrStockInDetail) return store.load();
  const goods = {
    chainUniCode,
    chainSkuIds,
    suppId,
    purPrice,
    ...(chainSpuId && { chainSpuId }),
    ...(tenantSpuId && { tenantSpuId }),
    ...(coverFlag && { coverFlag }),
  };
  return store.loadWrGoodsData(goods, pricesData, wrSpuBarcodes, params.skuSizeAndColorItems);
}

/** Adds a style, changes one or shows it. */
export const GoodsEditScreen = observer(function GoodsEditScreen(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const params = route.params ?? {};
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [failure, setFailure] = useState<string>();
  const [{ store, flow, choosers, draft, open }] = useState(() => {
    const created = new GoodsEditStore(params);
    const saveFlow = new GoodsSaveFlow(created, props);
    const pages = new GoodsChoosers(created, navigation, saveFlow);
    saveFlow.editPrices = pages.editPriceHandler;
    const tellAndLeave = ({ message }: Error) => {
      const back = { text: t('confirm'), onPress: () => navigation.goBack() };
      AppAlert.alert(t('hint'), message, [back]);
    };
    const { goodsId, isScan, isScanLabel, isWrStockInDetail, hideNav } = params;
    // A supplier's goods are opened anew from his bill.
    const leadsBack = !hideNav && (isScanLabel || isWrStockInDetail);
    const isPlain = !goodsId && !isScan && !isScanLabel && !isWrStockInDetail;
    return {
      store: created,
      flow: saveFlow,
      choosers: pages,
      draft: isPlain ? goodsDraft(created) : undefined,
      open() {
        setFailure(undefined);
        const fail = ({ type, message }: KZError) =>
          setFailure(type === NetErrorType.cancelRequest ? t('listFailed') : message);
        return load(created, params).catch(leadsBack ? tellAndLeave : fail);
      },
    };
  });
  const { layout, type, isReady } = store;
  const { isChoosingRows } = layout;

  const reload = useRenewal(() => store.reload());
  const readStock = useRenewal(() => store.stock.refreshInv());

  useEffect(() => {
    open();
    const refreshInv = (event?: StockChange) =>
      event?.data ? store.stock.refreshInv(event) : readStock();
    EventBus.on(EventTypes.REFRESH_GOODS_LIST, reload);
    EventBus.on(EventTypes.REFRESH_GOODS_INV, refreshInv);
    // Something was sold or bought at another till.
    const { KZMessageQuilloIndexUpdate } = KZMessageType;
    const pushed = pushMessageCenter.addObserver(() => refreshInv(), KZMessageQuilloIndexUpdate);
    return () => {
      EventBus.off(EventTypes.REFRESH_GOODS_LIST, reload);
      EventBus.off(EventTypes.REFRESH_GOODS_INV, refreshInv);
      pushMessageCenter.removeObserver(pushed);
      store.dispose();
    };
  }, [store, open, reload, readStock]);

  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => isEditingRows() || store.hasChanges,
    ask: isChoosingRows ? cancelEditUI : undefined,
    // What a new style begins with mustn't go over what was typed.
    draft: isReady ? draft : undefined,
  });

  function isEditingRows() {
    return layout.isChoosingRows;
  }

  /** Going back ends the choice of rows, and the page stays. */
  function cancelEditUI() {
    layout.cancelEditUI();
    return false;
  }

  /** What is switched on there holds for these goods already. */
  function chooseReused() {
    const stopWaiting = navigation.addListener('focus', () => {
      stopWaiting();
      store.takeDefaults().catch(showError);
    });
    navigation.navigate('GoodsEditReuseConfigScreen');
  }

  const saveUIConfig = () => withLoading(layout.saveUIConfig).catch(showError);

  const rows = (
    <FormScroll>
      {type === 'add' && !isChoosingRows ? (
        <Touchable
          hitSlop={5}
          style={styles.banner}
          accessibilityRole="button"
          onPress={chooseReused}
        >
          <FittingText style={[styles.note, styles.reused]}>
            {t('createRetainLastInfo')}
          </FittingText>
          <Text style={styles.link}>{`${t('setting')} >`}</Text>
        </Touchable>
      ) : null}
      {isChoosingRows ? <Text style={styles.tip}>{t('chooseRowsTip')}</Text> : null}
      {store.autoSyncPrice && type === 'edit' ? (
        <Text style={styles.tip}>
          {t('companyNotAllowEdit')}
          <Text style={styles.link}>{t('price')}</Text>
        </Text>
      ) : null}
      {layout.goodsUIDataSource.map((item) => (
        <LayoutRow key={item.key} item={item} {...{ store, choosers, flow }} />
      ))}
    </FormScroll>
  );

  return (
    <Page>
      {params.hideNav ? null : (
        <NavigationHeaderWithRoute
          navigationTitleItem={<Title store={store} />}
          navigationRightItem={isChoosingRows ? t('save') : undefined}
          onRightClickHandler={saveUIConfig}
          onLeftClickHandler={leave}
          enableBackToHome="ask"
        />
      )}
      {type === 'add' && offersCloudImport() ? (
        <TouchableOpacity
          style={styles.cloud}
          accessibilityRole="button"
          onPress={choosers.onImportFromCloud}
        >
          <IconFont name="ic_scan" size={16} color={colors.qk_secondaryInfoColor} />
          <Text style={styles.note}>{t('Import from the cloud store')}</Text>
        </TouchableOpacity>
      ) : null}
      <DuoContentSafeAreaView>
        {isReady ? rows : null}
        {failure ? <EmptyView desc={failure} containReload onReloadHandler={open} /> : null}
        {isReady || failure ? null : <WaitingSign />}
        {type === 'check' || isChoosingRows ? null : (
          <NewbieTaskWrapper
            taskStepKey={store.hasChanges ? 'createSpuEditSave' : undefined}
            isAbove
            autoDone={false}
          >
            <FormFooter title={t('save')} disabled={!isReady} onPress={flow.handleIsPublic} />
          </NewbieTaskWrapper>
        )}
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const offersCloudImport = () =>
  stores.commonStore.businessParams[BusinessParamKeys.enable_create_spu_from_gbcode] === '1';

/** The boss presses it to choose the rows of his shop. */
const Title = observer(function Title({ store }: { store: GoodsEditStore }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { type, layout, isReady } = store;
  const title = (
    <Text style={styles.title}>{t(layout.isChoosingRows ? 'chooseRows' : TITLES[type])}</Text>
  );
  const mayChoose = type !== 'check' && stores.userStore.isBoss() && isReady;
  if (!mayChoose || layout.isChoosingRows) return title;
  return (
    <TouchableOpacity
      style={styles.titleButton}
      accessibilityRole="button"
      accessibilityLabel={t('chooseRows')}
      onPress={layout.onEditUI}
    >
      {title}
      <IconFont name="ui_edit" size={17} color={colors.qk_primaryInfoColor} />
    </TouchableOpacity>
  );
});

interface LayoutRowProps {
  item: GoodsItemConfigModel;
  store: GoodsEditStore;
  choosers: GoodsChoosers;
  flow: GoodsSaveFlow;
}

/** A row with its line; while the rows are chosen, with a tick. */
const LayoutRow = observer(function LayoutRow(props: LayoutRowProps) {
  const { item, store } = props;
  const { layout } = store;
  if (item.uiType === 'emptyLine') return <SeparatorLine height={10} transparent />;
  if (!layout.isChoosingRows) {
    return (
      <View>
        <GoodsEditRow {...props} />
        <SeparatorLine />
      </View>
    );
  }
  return (
    <CheckBox
      isEditing
      label={item.title}
      checked={item.enableShow}
      disable={!item.enableHidden}
      onChange={(isShown) => layout.show(item.key, isShown)}
    >
      <TitleRow title={item.title} />
      <SeparatorLine />
    </CheckBox>
  );
});

function TitleRow({ title }: { title: string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return <Text style={styles.rowTitle}>{title}</Text>;
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    title: text.pageTitle,
    titleButton: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    banner: {
      minHeight: 34,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 8,
      paddingHorizontal: 16,
    },
    note: text.note,
    reused: { flexShrink: 1 },
    link: { ...text.note, color: colors.qk_primaryColor },
    tip: { ...text.note, paddingHorizontal: 16, paddingVertical: 9 },
    cloud: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    rowTitle: { ...text.value, paddingVertical: 12 },
  });
}
