import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { Touchable } from '../../components/form/Touchable';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { IconFont } from '../../components/icons/IconFont';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { seesCosts } from '../../core/rights/seesCosts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { piecesText } from '../../core/texts/piecesText';
import { chooseProperty } from '../../goods/batchAdd/chooseProperty';
import { StorageType } from '../../goods/editor/ScanStorageTypes';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { openScannedGoods, savedGoodsOf } from './openScannedGoods';
import type { BoundGoods } from './ScanPreview';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';
import type { ScanStyle } from './ScanStyle';

interface Props {
  store: ScanStorageStoreV2;
  style: ScanStyle;
  navigation: ScreenProps['navigation'];
}

/** A style of the bill: what it is called, how much there is of it, and what stands in its way. */
export const ScanStorageSPUItemCell = observer(function ScanStorageSPUItemCell(props: Props) {
  const { store, style, navigation } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { docIds, name, code, upstreamCode, num, money, messages, local, isMerged, edit } = style;
  const isOpen = Boolean(store.expendSPUs.get(style.id));
  const isNone = isMerged && edit.mergedQuantity === 0;
  const goodsId = savedGoodsOf(style);

  async function remove() {
    const isTicket = store.storageType === StorageType.AI;
    const message = t(isTicket ? 'confirm_delete_detail' : 'confirmDontImportDetail');
    const isSure = await asyncConfirmAlert({
      title: t('reminder'),
      message,
      showCancelBtn: true,
    });
    try {
      if (isSure) store.edits.delSPU(style);
    } catch (error) {
      showError(error);
    }
  }

  return (
    <View style={styles.card}>
      <View style={styles.top}>
        <View>
          <KZImageView
            style={styles.photo}
            source={getUrlFromAllByHeight.docURL(docIds[0])}
            urls={getUrlFromAllByHeight.originDocURLs(docIds.join())}
          />
          {local ? null : (
            <Touchable
              accessibilityRole="button"
              onPress={() => navigation.navigate('ScanStorageReplaceImageScreen', { store, style })}
            >
              <Text style={styles.replace}>{t('Replacing images')}</Text>
            </Touchable>
          )}
        </View>
        <View style={styles.names}>
          <Touchable
            accessibilityRole="button"
            accessibilityHint={goodsId ? t('goodsEdit') : undefined}
            disabled={Boolean(local)}
            onPress={() =>
              goodsId ? openScannedGoods({ ...props, goodsId }) : store.toggleExpanded(style)
            }
          >
            <Text style={styles.name} numberOfLines={2}>
              {name}
            </Text>
            <Text style={styles.note} numberOfLines={1}>
              {code === upstreamCode ? code : `${upstreamCode} → ${code}`}
            </Text>
          </Touchable>
          <View style={styles.sums}>
            <Text style={[styles.num, isNone && styles.none]}>{piecesText(num)}</Text>
            {seesCosts() ? <Text style={styles.money}>{moneyText(money)}</Text> : null}
          </View>
        </View>
        <View style={styles.actions}>
          <Touchable
            hitSlop={10}
            accessibilityRole="button"
            accessibilityLabel={`${t('delete')} ${name}`}
            onPress={remove}
          >
            <IconFont name="ic_delete" size={18} color={colors.qk_tertiaryInfoColor} />
          </Touchable>
          <NewbieTaskWrapper
            taskStepKey={style === store.styles[0] ? 'usePurScanExpandSpu' : undefined}
          >
            <Touchable
              style={styles.toggle}
              hitSlop={10}
              accessibilityRole="button"
              aria-expanded={isOpen}
              onPress={() => store.toggleExpanded(style)}
            >
              <Text style={styles.note}>{t(isOpen ? 'fold' : 'unfold')}</Text>
              <View style={isOpen ? styles.up : styles.down}>
                <IconFont name="ic_arrow_10" size={9} color={colors.qk_tertiaryInfoColor} />
              </View>
            </Touchable>
          </NewbieTaskWrapper>
        </View>
      </View>
      {messages.map((message) => (
        <Text key={message} style={styles.message}>
          {message}
        </Text>
      ))}
      <Options {...props} isOpen={isOpen} />
    </View>
  );
});

/** What can be decided about a style; closed, it shows only what needs a look. */
const Options = observer(function Options(props: Props & { isOpen: boolean }) {
  const { store, style, navigation, isOpen } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { edits, prices, uiConfig, forceCoverSpuMap } = store;
  const { local, edit, isMerged, covers, isManualCodeTarget, open, id } = style;
  const isCodeShown = (isOpen && uiConfig.enableCoverSpuCode) || open.code;
  const shown = Object.values(prices.pricesOf(style)).filter(Boolean);
  const { name: _name, ...properties } = store.newSpuDto.get(id) ?? {};
  const setCount = Object.keys(properties).length;

  function rename(text: string) {
    const name = text.trim();
    if (name === style.name) return;
    const choice = name ? { value: name, showValue: name } : undefined;
    store.updateProps(style, 'name', choice).catch(showError);
  }

  const barcodes = (
    <FormSwitchCell
      title={t('scanUseBarcodes')}
      value={style.takesBarcodes}
      onValueChange={(isOn) => edits.updateUseProviderBarcodeState(style, isOn)}
    />
  );

  /** A property from which the sale prices follow. */
  const pricedBy = (key: 'brandId' | 'classId', title: string) => (
    <FormEditorCell
      title={title}
      placeholder={t('notSet')}
      value={store.propertyOf(style, key)?.showValue}
      onPress={() =>
        chooseProperty({
          navigation,
          key,
          title,
          onChoose(value, showValue) {
            const choice = value ? { value, showValue } : undefined;
            store.updateProps(style, key, choice).catch(showError);
          },
        })
      }
    />
  );

  const bind = () =>
    navigation.navigate('CommonGoodsSelectionScreen', {
      singleSelection: true,
      onValueChanged([goods]: BoundGoods[]) {
        edits.bindLocal(style, goods);
      },
    });

  function merge(isOn: boolean) {
    try {
      if (!isOn && edits.getMergeReallocation(style)) return spread();
      if (isOn) edits.merge(style);
      else edits.closeCustomSkuMerge(style);
      edits.addActionTrack('点击均色均码合并（单款）', isOn);
    } catch (error) {
      showError(error);
    }
  }

  const spread = () => navigation.navigate('ScanStorageSpecAdjustScreen', { store, style });

  return (
    <>
      {open.barcodes ? barcodes : null}
      {!local && isOpen ? (
        <>
          <FormEditorCell
            title={t('name')}
            placeholder={t('pleaseInput')}
            value={style.name}
            onValueChange={rename}
          />
          {prices.enableProvinceProxy ? (
            <FormEditorCell
              type="number"
              title={t('tagPrice')}
              placeholder={t('pleaseInput')}
              value={prices.getTagPrice(style) || undefined}
              onValueChange={(text) => {
                prices.updateGoodsTagPrice(style, Number(text) || 0).catch(showError);
              }}
            />
          ) : null}
          {prices.asksForBrand ? pricedBy('brandId', t('brand')) : null}
          {prices.calcPriceByClass ? pricedBy('classId', t('class')) : null}
        </>
      ) : null}
      {!local && uiConfig.enableEditPrice && prices.availablePriceItems.length ? (
        <FormEditorCell
          title={t('editPrice')}
          placeholder={t('notSet')}
          value={
            [edit.priceHasUpdate && t('price_changed'), shown.join(' / ')]
              .filter(Boolean)
              .join(' ') || undefined
          }
          valueStyle={edit.priceHasUpdate ? styles.changed : undefined}
          onPress={() => {
            store.edits.addActionTrack('点击编辑价格（单款）');
            navigation.navigate('ScanStorageSalePriceEditor', { store, style });
          }}
        />
      ) : null}
      {!local && isCodeShown ? (
        <>
          <FormEditorCell
            title={t('localStyleCode')}
            placeholder={t('pleaseInput')}
            value={style.code}
            readOnly={!isManualCodeTarget}
            onValueChange={(code) => {
              edits.updateSPUCode(style, code).catch(showError);
            }}
          />
          <FormSwitchCell
            title={t('scanCoverCode')}
            hintMessage={t('scanCoverTip')}
            value={covers}
            editable={!forceCoverSpuMap.has(id)}
            onValueChange={() => edits.updateCoverState(style)}
          />
        </>
      ) : null}
      {uiConfig.enableBindSpu && (isOpen || local) ? (
        <FormEditorCell
          title={t('scanBindGoods')}
          placeholder={t('pleaseSelect')}
          value={local && `${local.name} ${local.code}`}
          onPress={local ? () => edits.bindLocal(style) : bind}
          extraTitle={local ? t('scanUnbind') : undefined}
        />
      ) : null}
      {isOpen ? (
        <>
          {!local && uiConfig.enableEditProps ? (
            <FormEditorCell
              title={t('Edit attributes')}
              placeholder={t('notSet')}
              value={setCount ? t('num_items_already_set', { num: setCount }) : undefined}
              onPress={() => navigation.navigate('ScanStorageEditPropsScrenn', { store, style })}
            />
          ) : null}
          {uiConfig.enableUseProviderBarcodeState && !open.barcodes ? barcodes : null}
          {!local && uiConfig.enableMergeJsJm ? (
            <FormSwitchCell title={t('scanMerge')} value={isMerged} onValueChange={merge} />
          ) : null}
          {uiConfig.enableSplitColorSize && !isMerged ? (
            <FormEditorCell
              title={t('scanSplit')}
              placeholder={t('scanSplitHint')}
              onPress={spread}
            />
          ) : null}
        </>
      ) : null}
    </>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      marginHorizontal: 12,
      paddingTop: 12,
      borderTopLeftRadius: 14,
      borderTopRightRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    top: { flexDirection: 'row', gap: 12, paddingHorizontal: 12, paddingBottom: 8 },
    photo: { width: 72, height: 72, borderRadius: 8 },
    replace: { ...text.caption, marginTop: 4, textAlign: 'center', color: colors.qk_primaryColor },
    names: { flex: 1, justifyContent: 'space-between' },
    name: text.heading,
    note: text.note,
    sums: { flexDirection: 'row', alignItems: 'baseline', gap: 16, marginTop: 6 },
    num: text.amount,
    none: { color: colors.qk_redColor },
    money: text.amount,
    actions: { alignItems: 'flex-end', justifyContent: 'space-between' },
    toggle: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    down: { transform: [{ rotate: '90deg' }] },
    up: { transform: [{ rotate: '-90deg' }] },
    message: { ...text.note, paddingHorizontal: 16, paddingBottom: 6, color: colors.qk_redColor },
    changed: { color: colors.qk_primaryColor },
  });
}
