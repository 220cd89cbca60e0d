import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SavedGoodsRow } from '../../bill/details/cells/SavedGoodsRow';
import { BillEditorHeader } from '../../bill/editorPage/BillEditorHeader';
import { BillEditorPage } from '../../bill/editorPage/BillEditorPage';
import { BillGoodsList } from '../../bill/editorPage/BillGoodsList';
import { GoodsButtons } from '../../bill/editorPage/GoodsButtons';
import { takePickedGoods } from '../../bill/editorPage/takePickedGoods';
import { TotalBottomView } from '../../bill/footer/TotalBottomView';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorBaseCell1 } from '../../components/form/FormEditorBaseCell1';
import { RemarkView } from '../../components/form/RemarkView';
import { Touchable } from '../../components/form/Touchable';
import { SwipeRow } from '../../components/list/SwipeRow';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { DropdownMenu } from '../../components/popup/DropdownMenu';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { ScanSvc } from '../../components/scan/ScanSvc';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { loadInBackground } from '../../core/loading/loadAgain';
import { plus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { variantText } from '../../core/texts/variantText';
import { ScanRun } from '../../devices/scan/ScanRun';
import { useScannedCodes } from '../../devices/useScannedCodes';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { leaveCodesToBill } from '../../platform/codeFreeFields';
import { SKUNumEditBar } from '../../stock/requisition/SKUNumEditBar';
import type { UpstreamAsk } from '../../stock/upstreamRequisition/upstreamAskApi';
import type { Upstream } from '../upstreamGoodsApi';
import { AskGoodsEditStore, type WantedStyle } from './AskGoodsEditStore';
import { AskGoodsScanAdaptor } from './AskGoodsScanAdaptor';
import { AskGoodsSuggestStore } from './AskGoodsSuggestStore';
import { askShortage, lineKey, type WantedLine } from './askShortage';

interface Params {
  /** The linked wholesaler is asked, not the head office. */
  isWr?: boolean;
  /** A bill to change. */
  data?: UpstreamAsk;
}

type Navigation = ScreenProps['navigation'];

interface Props {
  store: AskGoodsEditStore;
  navigation: Navigation;
}

/** Asks the head office or the linked wholesaler for goods. */
export const ChainEnquiryGoods = observer(function ChainEnquiryGoods({
  navigation,
  route,
}: ScreenProps<Params | undefined>) {
  const { isWr = true, data } = route.params ?? {};
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new AskGoodsEditStore(isWr, data));
  const leave = useUnsavedWork({
    navigation,
    route,
    draft: store.draft,
    hasChanges: () => store.hasChanges,
  });

  // Its row reads them too, when it is pressed without any.
  useEffect(() => {
    loadInBackground(() => store.loadUpstreams());
  }, [store]);

  const { pagesToOpen } = store;
  useEffect(() => {
    for (const { name, params } of pagesToOpen) {
      navigation.navigate(name, { ...params, editStore: store });
    }
  }, [navigation, store, pagesToOpen]);

  function openGoods() {
    if (!store.provider) return Toast.show(t('chooseUpstreamFirst'));
    navigation.navigate('BillGoodsAddScreen', { editStore: store });
  }

  async function save() {
    await endEditing();
    if (!(await takePickedGoods(store))) return;
    const refusal = store.refusal();
    if (refusal) return Toast.show(refusal);
    const { provider } = store;
    try {
      const wanted = [...store.lines.values()];
      const lines = await askShortage(wanted, provider?.id ?? 0, isWr);
      if (!lines) return;
      const totalNum = plus(0, ...lines.map(({ num }) => num));
      const { val: id, billNo } = await withLoading(() => store.save(lines, wanted));
      if (!navigation.isFocused()) return;
      if (data) {
        Toast.success(t('saveSuccess'));
        navigation.goBack();
        return;
      }
      navigation.navigate('AskGoodsSuccessScreen', {
        id,
        billNo,
        totalNum,
        upstream: provider?.name,
        duoBillEditorRouteKey: route.key,
      });
    } catch (error) {
      showError(error);
    }
  }

  return (
    <BillEditorPage
      navigation={navigation}
      route={route}
      ready={Boolean(store.provider)}
      onOpenGoods={openGoods}
      header={
        <BillEditorHeader
          navigationTitleItem={
            data
              ? t('changingBill', { billNo: data.billNo })
              : t(isWr ? 'askWholesaler' : 'askHeadOffice')
          }
          onLeftClickHandler={leave}
        />
      }
    >
      <BillGoodsList
        rows={store.styles}
        isReady
        header={<Head store={store} navigation={navigation} onAdd={openGoods} />}
        footer={
          <View style={styles.below}>
            <RemarkView
              value={store.rem}
              style={styles.remark}
              inputRef={leaveCodesToBill}
              onChangeText={(text) => store.setRemark(text)}
            />
          </View>
        }
        renderItem={({ item }) => <StyleRows store={store} navigation={navigation} style={item} />}
      />
      <TotalBottomView buttonTitle={t('save')} totalNum={store.totalNum} onPress={save} />
    </BillEditorPage>
  );
});

/** Who is asked, and the ways to put his goods on the bill. */
const Head = observer(function Head({ store, navigation, onAdd }: Props & { onAdd: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { provider, upstreams, bill } = store;
  const choices = bill ? [] : (upstreams ?? []);
  const hasChoice = choices.some(({ id }) => id !== provider?.id);
  // What is ticked among one upstream's proposals isn't meant for another.
  // biome-ignore lint/correctness/useExhaustiveDependencies: as said above
  const proposals = useMemo(() => new AskGoodsSuggestStore(store), [store, provider?.id]);

  async function choose(upstream: Upstream) {
    const isOther = provider && upstream.id !== provider.id && store.lines.size > 0;
    const question = { message: t('changeUpstreamClears'), showCancelBtn: true };
    if (!isOther || (await asyncConfirmAlert(question))) store.setProvider(upstream);
  }

  const adaptor = useMemo(() => {
    if (!provider) return undefined;
    const codes = new AskGoodsScanAdaptor(provider.id);
    codes.setResultCb(async (line) => {
      await store.addDetails([line]);
      return true;
    });
    return codes;
  }, [store, provider]);

  // A scanner needs no page of its own.
  const readCode = useMemo(() => {
    const run = adaptor && new ScanRun(adaptor);
    return run && ((code: string) => run.read(code));
  }, [adaptor]);
  useScannedCodes(readCode);
  useEffect(() => {
    store.entryPages.readCode = readCode;
  }, [store, readCode]);

  function scan() {
    if (adaptor) ScanSvc.shared().scan(adaptor).catch(showError);
    else Toast.show(t('chooseUpstreamFirst'));
  }

  function openProposals() {
    if (provider) navigation.navigate('AskGoodsSuggestScreen', { store: proposals });
    else Toast.show(t('chooseUpstreamFirst'));
  }

  const row = (
    <FormEditorBaseCell1
      title={t('upstream')}
      value={provider?.name}
      placeholder={t(upstreams && !upstreams.length ? 'noUpstream' : 'select')}
      onPress={upstreams ? undefined : () => store.loadUpstreams().catch(showError)}
      itemStyle={styles.cell}
      showSeparator
      required
    />
  );
  return (
    <View style={styles.group}>
      {hasChoice ? (
        <DropdownMenu
          items={choices.map((upstream) => ({
            key: upstream.id,
            title: upstream.name,
            upstream,
          }))}
          onSelectItem={({ upstream }) => choose(upstream)}
        >
          {row}
        </DropdownMenu>
      ) : (
        row
      )}
      <FormEditorBaseCell1
        title={t('replenishProposals')}
        itemStyle={styles.cell}
        onPress={openProposals}
      />
      <GoodsButtons onScan={scan} onAdd={onAdd} />
    </View>
  );
});

const StyleRows = observer(function StyleRows(props: Props & { style: WantedStyle }) {
  const { store, navigation, style } = props;
  const [{ name: dresName, code: dresCode, docId }] = style.lines;
  /** More colours and sizes of it. */
  async function open() {
    try {
      const goods = await withLoading(() => store.goodsOf([style.key]));
      const goodsItem = goods.get(style.key);
      if (!goodsItem) throw new Error(t('upstreamLacksGoods'));
      if (!navigation.isFocused()) return;
      navigation.navigate('BillGroupGoodsAddScreen', { goodsItem, editStore: store });
    } catch (error) {
      showError(error);
    }
  }

  const remove = (onPress: () => void) => [{ text: t('delete'), onPress }];
  return (
    <View>
      <SwipeRow rightActions={remove(() => store.deleteStyle(style))}>
        <SavedGoodsRow
          line={{ dresName, dresCode, docId, vxCaption: {} }}
          figure={`× ${style.num}`}
          onPress={open}
        />
      </SwipeRow>
      {style.lines.map((line) => (
        <SwipeRow
          key={lineKey(line)}
          rightActions={remove(() => store.changeLine(line, { num: 0 }))}
        >
          <LineRow store={store} navigation={navigation} line={line} />
        </SwipeRow>
      ))}
    </View>
  );
});

const LineRow = observer(function LineRow(props: Props & { line: WantedLine }) {
  const { store, navigation, line } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { colorName, sizeName, num, rem } = line;
  const spec = variantText(colorName, sizeName);
  const edit = () =>
    navigation.navigate('BillDetailsEditScreen', {
      editStore: store,
      line,
      onChange: (change: Pick<WantedLine, 'num' | 'rem'>) => store.changeLine(line, change),
    });
  return (
    <View style={styles.line}>
      <Touchable role="button" style={styles.spec} onPress={edit}>
        <Text style={styles.specText} numberOfLines={1}>
          {spec}
        </Text>
        {rem ? (
          <Text style={styles.note} numberOfLines={1}>
            {rem}
          </Text>
        ) : null}
      </Touchable>
      <SKUNumEditBar
        title={spec}
        value={num}
        onValueChange={(step) => store.changeLine(line, { num: Math.max(1, plus(num, step)) })}
        onValueChangeTo={(typed) => store.changeLine(line, { num: typed })}
        onLongValueChange={(value) => value < 0 && store.changeLine(line, { num: 1 })}
      />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    group: { marginBottom: 8, backgroundColor: colors.qk_secondaryBackgroundColor },
    below: { marginVertical: 8, backgroundColor: colors.qk_secondaryBackgroundColor },
    cell: { paddingLeft: 12, paddingRight: 12 },
    remark: { paddingHorizontal: 12 },
    line: {
      minHeight: 50,
      flexDirection: 'row',
      alignItems: 'center',
      paddingLeft: 76,
      paddingRight: 12,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    spec: { flex: 1, minHeight: 44, justifyContent: 'center' },
    specText: { ...text.body, color: colors.qk_primaryInfoColor },
    note: text.note,
  });
}
