import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { SectionList, StyleSheet, Text, View } from 'react-native';
import { BillSubType } from '../../bill/BillSubType';
import { BillType } from '../../bill/BillType';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { NumberField } from '../../components/form/NumberField';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { Touchable } from '../../components/form/Touchable';
import { EmptyView } from '../../components/list/EmptyView';
import { fieldScroll } from '../../components/list/fieldScroll';
import { SwipeRow } from '../../components/list/SwipeRow';
import { useReading } from '../../components/list/useReading';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { KZImageView } from '../../components/picture/KZImageView';
import { pickImages } from '../../components/picture/pickImages';
import { mentionError } from '../../components/popup/mentionError';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { times } from '../../core/numbers/DecimalMath';
import { seesCosts } from '../../core/rights/seesCosts';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { piecesText } from '../../core/texts/piecesText';
import type { CustomerItem } from '../../customer/CustomerItem';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { ownedNavigation } from '../../duo/ownedNavigation';
import { Page } from '../../duo/Page';
import { captureScanOrderCompletion, pushScanOrderScreen } from '../../duo/ScanOrderCompletion';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import { confirmUnpriced } from '../../goods/prices/confirmUnpriced';
import type { ChosenSpec } from '../../goods/specs/ColorSizeStore';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { UploadSvc } from '../../net/UploadSvc';
import { mayNameSuppliers } from '../ticket/TicketSupplier';
import { type OcrLine, OcrStorageStore, type OcrStyle } from './OcrStorageStore';
import { readable } from './readable';

interface Params {
  type?: 'sync' | 'async';
  id?: number;
  docId?: string;
}

/** The goods that were read on a photographed ticket. */
export const OcrStorageScreen = observer(function OcrStorageScreen({
  navigation,
  route,
}: ScreenProps<Params | undefined>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => {
    const { type = 'sync', id, docId } = route.params ?? {};
    return new OcrStorageStore(type, id, docId);
  });
  const isDone = useRef(false);
  const { styles: read, state, provider, keepsProvider, totalMoney, totalNum, payment } = store;
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => !isDone.current && store.state === 'read',
  });

  const { isReading, unread } = useReading(() => store.load());

  const chooseProvider = () =>
    navigation.navigate('CustomerSelection', {
      type: 'provider',
      emptyHidden: true,
      itemSelectedHandler: (item?: CustomerItem) => item && store.setProvider(item),
    });

  async function submit(isPaid: boolean) {
    try {
      if (!(await confirmUnpriced(await store.findUnpriced()))) return;
      const data = await store.submit(isPaid);
      isDone.current = true;
      pushScanOrderScreen(navigation, 'BillSuccessScreen', {
        type: BillType.PURCHASE,
        subtype: BillSubType.PURCHASE,
        data,
        scanOrderCompletion: captureScanOrderCompletion(navigation, route.key),
      } as object);
    } catch (error) {
      showError(error);
    }
  }

  async function pay() {
    const { navigate } = ownedNavigation(navigation);
    endEditing();
    await withLoading(() => payment.begin());
    navigate('ScanStoragePayScreen', { payment, onConfirm: () => submit(true) });
  }

  function confirm() {
    endEditing();
    if (!payment.isUnclear) return submit(false);
    try {
      store.formData();
    } catch (error) {
      return showError(error);
    }
    payment.ask({ pay, owe: () => submit(false) });
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('aiReceiptInStorage')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        {state === 'read' ? (
          <>
            {mayNameSuppliers() ? (
              <FormEditorCell
                title={t('provider')}
                required
                placeholder={t('pleaseSelect')}
                value={provider?.name}
                {...(keepsProvider ? { readOnly: true } : { onPress: chooseProvider })}
              />
            ) : null}
            <SectionList
              renderScrollComponent={fieldScroll}
              sections={read.map((style) => ({
                key: String(style.record.spuOrigId),
                style,
                data: style.isRemoved ? [] : style.lines.slice(),
              }))}
              keyExtractor={(_line, index) => String(index)}
              keyboardShouldPersistTaps="handled"
              stickySectionHeadersEnabled={false}
              renderSectionHeader={({ section }) => (
                <>
                  <SPUItemView style={section.style} />
                  {section.data.length ? <ColumnTitles /> : null}
                </>
              )}
              renderItem={({ item, section }) => (
                <SKUItemView style={section.style} line={item} navigation={navigation} />
              )}
              renderSectionFooter={({ section }) => <AddLine style={section.style} />}
              ListFooterComponent={<SupplierTerms store={store} />}
            />
            <Text style={styles.sum}>
              {[piecesText(totalNum), seesCosts() && moneyText(totalMoney)]
                .filter(Boolean)
                .join('  ')}
            </Text>
            <View style={styles.bar}>
              {payment.isOffered ? (
                <SecondaryButton style={styles.confirm} text={t('scanStoreAndPay')} onPress={pay} />
              ) : null}
              <ConfirmButton style={styles.confirm} title={t('confirmImport')} onPress={confirm} />
            </View>
          </>
        ) : (
          (unread ?? <EmptyView desc={t(isReading ? 'ticketBeingRead' : 'scanNothingRead')} />)
        )}
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});

/** What beside the goods makes the sum, and what of it is paid. */
const SupplierTerms = observer(function SupplierTerms({ store }: { store: OcrStorageStore }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { extras, payment } = store;
  const { prepaid, paidMoney } = payment;
  const money: [TextKey, number][] = [
    ['favorMoney', extras.favorMoney],
    ['otherCost', extras.otherCost],
    ['paidByDeposit', prepaid],
  ];
  return (
    <View style={styles.terms}>
      {money.map(([title, amount]) =>
        amount ? (
          <FormEditorCell key={title} title={t(title)} value={moneyText(amount)} readOnly />
        ) : null,
      )}
      {paidMoney ? (
        <Text style={styles.paid}>{t('scanPaidBySupplier', { money: moneyText(paidMoney) })}</Text>
      ) : null}
    </View>
  );
});

const SPUItemView = observer(function SPUItemView({ style }: { style: OcrStyle }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { name, code, docId, local, isRemoved } = style;

  async function changePicture() {
    try {
      const [photo] = await pickImages();
      if (!photo) return;
      style.change({ docId: await withLoading(() => UploadSvc.uploadPicture(photo)) });
    } catch (error) {
      showError(error);
    }
  }

  return (
    <View style={[styles.card, isRemoved && styles.removed]}>
      <View style={styles.top}>
        <Touchable accessibilityRole="button" onPress={changePicture}>
          <KZImageView
            style={styles.photo}
            source={getUrlFromAllByHeight.docURL(docId.split(',')[0])}
            userInteractionEnabled={false}
          />
          <Text style={styles.replace}>{t('Replacing images')}</Text>
        </Touchable>
        <View style={styles.fields}>
          <FormEditorCell
            title={t('name')}
            value={name}
            readOnly={Boolean(local)}
            onValueChange={(text) => style.change({ name: text })}
          />
          <FormEditorCell
            title={t('styleCode')}
            value={code}
            onValueChange={(text) => style.editCode(text)}
          />
        </View>
      </View>
      <Touchable
        style={styles.toggle}
        accessibilityRole="button"
        onPress={() => style.change({ isRemoved: !isRemoved })}
      >
        <Text style={styles.link}>{t(isRemoved ? 'takeBack' : 'delete')}</Text>
      </Touchable>
    </View>
  );
});

/** What stands below, column by column. */
function ColumnTitles() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const costs: TextKey[] = seesCosts() ? ['purchasePrice', 'money'] : [];
  return (
    <View style={[styles.frame, styles.row]}>
      {(['color', 'size', 'quantity', ...costs] as const).map((title) => (
        <View key={title} style={styles.column}>
          <Text style={styles.caption}>{t(title)}</Text>
        </View>
      ))}
    </View>
  );
}

interface LineProps {
  style: OcrStyle;
  line: OcrLine;
  navigation: ScreenProps['navigation'];
}

const SKUItemView = observer(function SKUItemView({ style, line, navigation }: LineProps) {
  const styles = withPropsStyles(useTheme(), getStyles);

  const spec = (kind: 'color' | 'size') => (
    <Touchable
      style={styles.column}
      accessibilityRole="button"
      onPress={() =>
        navigation.navigate(kind === 'color' ? 'ColorScreen' : 'SizeScreen', {
          mode: 'choice',
          isFilter: true,
          singleSelection: true,
          hasSelectColors: [],
          hasSelectSizes: [],
          selectCallBack: ([chosen]: ChosenSpec[]) => chosen && style.choose(line, kind, chosen),
        })
      }
    >
      <Text style={[styles.text, !line[kind] && styles.missing]} numberOfLines={1}>
        {line[kind] || t(kind)}
      </Text>
    </Touchable>
  );

  return (
    <View style={styles.frame}>
      <SwipeRow
        rightActions={[
          {
            text: t('delete'),
            onPress: () => style.deleteSKU(line),
          },
        ]}
      >
        <View style={styles.row}>
          {spec('color')}
          {spec('size')}
          <View style={styles.column}>
            <NumberField
              title={`${line.color} ${line.size} ${t('quantity')}`}
              value={line.num}
              style={styles.field}
              onlyInteger
              onChange={(num) => style.changeLine(line, { num: readable(num) })}
            />
          </View>
          {seesCosts() ? (
            <>
              <View style={styles.column}>
                <NumberField
                  title={`${line.color} ${line.size} ${t('purchasePrice')}`}
                  value={line.price}
                  isMoney
                  style={styles.field}
                  onChange={(price) => style.changeLine(line, { price: readable(price) })}
                />
              </View>
              <View style={styles.column}>
                <Text style={styles.text} numberOfLines={1}>
                  {moneyText(times(line.num, line.price))}
                </Text>
              </View>
            </>
          ) : null}
        </View>
      </SwipeRow>
    </View>
  );
});

const AddLine = observer(function AddLine({ style }: { style: OcrStyle }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  function add() {
    try {
      style.addNewSKU();
    } catch (error) {
      mentionError(error);
    }
  }
  if (style.isRemoved) return <View style={styles.gap} />;
  return (
    <Touchable style={styles.add} accessibilityRole="button" onPress={add}>
      <Text style={styles.link}>{t('scanAddSpecs')}</Text>
    </Touchable>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const surface = { marginHorizontal: 12, backgroundColor: colors.qk_secondaryBackgroundColor };
  return StyleSheet.create({
    card: { ...surface, marginTop: 12, borderTopLeftRadius: 14, borderTopRightRadius: 14 },
    removed: { opacity: 0.5 },
    top: { flexDirection: 'row', paddingTop: 12, paddingLeft: 12 },
    photo: { width: 72, height: 72, borderRadius: 8 },
    replace: { ...text.caption, textAlign: 'center', color: colors.qk_primaryColor },
    fields: { flex: 1 },
    toggle: { alignSelf: 'flex-end', paddingHorizontal: 16, paddingBottom: 8 },
    link: text.link,
    frame: { ...surface, overflow: 'hidden' },
    row: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    column: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    text: text.body,
    caption: text.note,
    field: { width: 56 },
    missing: { color: colors.qk_redColor },
    add: {
      ...surface,
      height: 40,
      alignItems: 'center',
      justifyContent: 'center',
      borderBottomLeftRadius: 14,
      borderBottomRightRadius: 14,
    },
    gap: { height: 4 },
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 16,
      paddingHorizontal: 20,
      paddingVertical: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    sum: {
      ...text.heading,
      paddingTop: 8,
      textAlign: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    confirm: { flex: 1 },
    terms: { marginTop: 12 },
    paid: { ...text.note, paddingHorizontal: 20, paddingVertical: 10 },
  });
}
