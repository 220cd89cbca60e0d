import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { MoneyCell } from '../../bill/paying/MoneyCell';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { Touchable } from '../../components/form/Touchable';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { IconFont } from '../../components/icons/IconFont';
import { DatePicker } from '../../components/picker/DatePicker';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { mentionError } from '../../components/popup/mentionError';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { Generals } from '../../core/rights/Generals';
import { seesCosts } from '../../core/rights/seesCosts';
import { stores } from '../../core/stores';
import { percentText } from '../../core/texts/figureText';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { piecesText } from '../../core/texts/piecesText';
import { captioned } from '../../core/texts/punctuation';
import type { CustomerItem } from '../../customer/CustomerItem';
import { StorageType } from '../../goods/editor/ScanStorageTypes';
import { ShareGoodsSwitch } from '../../goods/editor/ShareGoodsSwitch';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { depositTexts } from '../../orders/delivery/depositTexts';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';

interface Props {
  store: ScanStorageStoreV2;
  navigation: ScreenProps['navigation'];
}

/** Whose bill it is, what it comes to, and what holds for all of its goods. */
export const ScanStorageHeader = observer(function ScanStorageHeader(props: Props) {
  const { store } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [isOpen, setIsOpen] = useState(false);
  if (!store.scanPrewData) return null;
  return (
    <View style={styles.card}>
      <ScanStorageProviderHeader {...props} />
      <Touchable
        style={styles.more}
        accessibilityRole="button"
        aria-expanded={isOpen}
        onPress={() => setIsOpen(!isOpen)}
      >
        <Text style={styles.moreText}>{t('scanForAllGoods')}</Text>
        <View style={isOpen ? styles.up : styles.down}>
          <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
        </View>
      </Touchable>
      {isOpen ? <ForAllGoods {...props} /> : null}
    </View>
  );
});

const ScanStorageProviderHeader = observer(function ScanStorageProviderHeader({
  store,
  navigation,
}: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { provider, bill, scanPrewData, storageType, keepsProvider } = store;
  const mayName = stores.commonStore.hasGeneralPermission(Generals.provider);

  async function changeProvider(item?: CustomerItem) {
    if (!item || item.id === provider?.id) return;
    const isBound = storageType === StorageType.SCAN && (scanPrewData?.compId || item.targetSn);
    const message = t('Binding relationship determines change?');
    if (isBound && !(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    await store.updateProvider({ id: item.id, name: item.name });
  }

  const choose = () =>
    navigation.navigate('CustomerSelection', {
      type: 'provider',
      isBindFlag: storageType === StorageType.SCAN,
      emptyHidden: true,
      itemSelectedHandler(item?: CustomerItem) {
        changeProvider(item).catch(showError);
      },
    });

  return (
    <View style={styles.head}>
      <View style={styles.line}>
        {mayName ? (
          <Touchable
            style={styles.provider}
            accessibilityRole="button"
            disabled={keepsProvider}
            onPress={choose}
          >
            <Text style={styles.star}>*</Text>
            <Text style={styles.name} numberOfLines={1}>
              {provider?.name ?? t('pleaseSelectProvider')}
            </Text>
            {keepsProvider ? null : (
              <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
            )}
          </Touchable>
        ) : (
          <Text style={styles.missing}>{provider ? '' : t('firstBillOfSupplier')}</Text>
        )}
        <Text style={styles.total}>{seesCosts() ? moneyText(bill.totalMoney) : HIDDEN}</Text>
      </View>
      <View style={styles.line}>
        <DatePicker
          value={DateUtl.dateFromStr(store.proDate)}
          maxDate={shopNow()}
          onOk={(day) => store.updateProDate(DateUtl.dateStr(day))}
        >
          <Touchable style={styles.date} accessibilityRole="button">
            <Text style={styles.note}>
              {captioned(t('businessTime'), DateUtl.dateText(store.proDate))}
            </Text>
            <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
          </Touchable>
        </DatePicker>
        <Text style={styles.note}>{`${t('sum1')} ${piecesText(bill.totalNum)}`}</Text>
      </View>
      {depositTexts(bill.payment.prepaid).map((text) => (
        <Text key={text} style={styles.note}>
          {text}
        </Text>
      ))}
      {bill.payment.paidMoney ? (
        <Text style={styles.note}>
          {t('scanPaidBySupplier', { money: moneyText(bill.payment.paidMoney) })}
        </Text>
      ) : null}
    </View>
  );
});

/** What is set once for all styles of the bill. */
const ForAllGoods = observer(function ForAllGoods({ store, navigation }: Props) {
  const { bill, styles: all, uiConfig, edits, spuGroups, currSpuGroupItem, commonProfit } = store;
  const seen = seesCosts();
  const attempt = (work: () => unknown) => {
    try {
      work();
    } catch (error) {
      mentionError(error);
    }
  };

  function chooseGroup() {
    const options = spuGroups.map(({ name }) => name);
    ActionSheet.showActionSheetWithOptions({ options }, (index) =>
      store.setSpuGroup(spuGroups[index]),
    );
  }

  return (
    <>
      {seen ? (
        <>
          <FormEditorCell
            title={t('totalGoods')}
            value={moneyText(bill.totalSalesMoney)}
            readOnly
          />
          <MoneyCell
            title={t('favorMoney')}
            value={bill.favorMoney}
            check={(money) => bill.checkFavorMoney(money)}
            onChange={(money) => store.setFavorMoney(money)}
          />
          <MoneyCell
            title={t('otherCost')}
            value={bill.otherCost}
            onChange={(money) => store.setOtherCost(money)}
          />
        </>
      ) : null}
      {spuGroups.length > 1 ? (
        <FormEditorCell
          title={t('goodsGroup')}
          placeholder={t('pleaseSelect')}
          value={currSpuGroupItem?.name}
          onPress={chooseGroup}
        />
      ) : null}
      {stores.commonStore.shops.length > 1 ? (
        <ShareGoodsSwitch value={store.isPublic} onValueChange={(isOn) => store.setPublic(isOn)} />
      ) : null}
      {uiConfig.enableUseProviderBarcodeState ? (
        <FormSwitchCell
          title={t('scanUseBarcodes')}
          value={all.every(({ takesBarcodes }) => takesBarcodes)}
          onValueChange={(isOn) => edits.updateAllUseProviderBarcodeState(isOn).catch(showError)}
        />
      ) : null}
      {uiConfig.enableCoverSpuCode ? (
        <NewbieTaskWrapper taskStepKey="usePurScanOverride">
          <FormSwitchCell
            title={t('scanCoverAll')}
            hintMessage={t('scanCoverTip')}
            value={all.every(({ covers }) => covers)}
            onValueChange={(isOn) => edits.updateCoverAllState(isOn)}
          />
        </NewbieTaskWrapper>
      ) : null}
      {uiConfig.enableMergeJsJm ? (
        <FormSwitchCell
          title={t('scanMergeAll')}
          value={all.every(({ isMerged }) => isMerged)}
          onValueChange={(isOn) => attempt(() => edits.updateMergeAllState(isOn))}
        />
      ) : null}
      {store.prices.hasCalculator ? (
        <NewbieTaskWrapper taskStepKey="usePurScanPriceCalcu">
          <FormEditorCell
            title={t('commonProfitRates')}
            placeholder={t('notSet')}
            value={
              [...commonProfit.values()]
                .map(({ profitPersent }) => percentText(profitPersent))
                .join(' / ') || undefined
            }
            onPress={() => navigation.navigate('ScanStoragePriceCalcScreen', { store })}
          />
        </NewbieTaskWrapper>
      ) : null}
      <FormEditorCell
        title={t('commonAttributes')}
        placeholder={t('notSet')}
        value={
          store.commonSpuDto.size
            ? t('num_items_already_set', { num: store.commonSpuDto.size })
            : undefined
        }
        onPress={() => navigation.navigate('ScanStorageEditPropsScrenn', { store })}
      />
      <FormEditorCell
        title={t('scanBatchPictures')}
        placeholder={t('scanBatchPicturesHint')}
        onPress={() => navigation.navigate('ScanStorageBatchImageUploadScreen', { store })}
      />
    </>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      margin: 12,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: { padding: 16, gap: 12 },
    line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12 },
    provider: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 6 },
    star: { ...text.name, color: colors.qk_redColor },
    name: { ...text.heading, flexShrink: 1 },
    missing: { ...text.note, flex: 1, color: colors.qk_redColor },
    total: text.figure,
    date: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    note: text.note,
    more: {
      height: 40,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 6,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    moreText: text.body,
    down: { transform: [{ rotate: '90deg' }] },
    up: { transform: [{ rotate: '-90deg' }] },
  });
}
