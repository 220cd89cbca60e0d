/*
 * Shows and edits what the papers of one kind of bill contain: columns and their widths, the
 * layout of sizes, title, footer, copies and the pause between papers. One BillPrintSettingState
 * is made per screen and handed to all parts, which observe it and change it directly. Changes
 * stay in that state until Save sends them, and leaving is guarded by its hasChanges. The form and
 * the Save text appear only after the settings are loaded.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import type { BillType } from '../../bill/BillType';
import { NumberInputDialog } from '../../bill/goodsPicker/controls/NumberInputDialog';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../../components/form/keyboardOffset';
import { LabelledSwitch } from '../../components/form/LabelledSwitch';
import { TextWithArrowView } from '../../components/form/TextWithArrowView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { fieldHint, listed, spaced } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { BillPrintConfigItem } from '../BillPrintConfigItem';
import { BillPrintSettingState } from './BillPrintSettingState';

interface Params {
  billType: BillType;
  billName: string;
}

interface StateProps {
  state: BillPrintSettingState;
}

/**
 * The highest number of copies that Entry accepts; the lowest is 1.
 */
const MOST_COPIES = 4;
const SECONDS = [1, 2, 3, 4, 5];

/** What a kind of bill says on paper. */
export const BillPrintSettingScreen = observer(function BillPrintSettingScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { billType, billName } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  // The initialiser runs once, so edits survive rendering. A billType that changed while the
  // screen is open would not lead to a new state.
  const [state] = useState(() => new BillPrintSettingState(billType));
  // hasChanges is passed as a function, so it is read when the user leaves and not when the screen
  // was drawn.
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => state.hasChanges });
  const { isLoaded } = state.settings;
  // While the settings are being read, or when that failed, unread takes the place of the form.
  const { unread } = useReading(() => state.load());

  async function save() {
    try {
      // The screen stays open in either case. After an error the edits are still in the state, so
      // the user can save again.
      await withLoading(() => state.save());
      Toast.success(t('saveSuccess'));
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('settingsOfBill', { name: billName })}
        navigationRightItem={isLoaded && <Text style={styles.save}>{t('save')}</Text>}
        onRightClickHandler={save}
        onLeftClickHandler={leave}
        enableBackToHome="ask"
      />
      <DuoContentSafeAreaView>
        {isLoaded && !unread ? <Settings state={state} /> : unread}
      </DuoContentSafeAreaView>
    </Page>
  );
});

const Settings = observer(function Settings({ state }: StateProps) {
  const { columns, suppressesRepetition } = state;
  // Without this right, title and footer can't be edited. The columns, the copies and the other
  // rows don't depend on it here.
  const areWordsFixed = !PermissionSvc.hasPermission(Features.funcSetting.setting);
  return (
    <KeyboardAwareScrollView bottomOffset={KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET}>
      <SeparatorLine height={10} transparent />
      {columns.map((column) => (
        <ColumnRow key={column.serverKey} state={state} column={column} />
      ))}
      {columns.length ? (
        <>
          <SeparatorLine height={10} transparent />
          <FormSwitchCell
            title={t('suppressRepeatedStyles')}
            hintMessage={t('suppressRepeatedStylesHint')}
            value={suppressesRepetition}
            onValueChange={(flag) => state.setSuppressing(flag)}
          />
          <SeparateLines state={state} />
        </>
      ) : null}
      {state.canHaveSizeHead ? <SizeHead state={state} /> : null}
      <SeparatorLine height={10} transparent />
      <Entry state={state} title="paperTitle" name="printTitle" isFixed={areWordsFixed} />
      <SeparatorLine />
      <Entry state={state} title="paperFooter" name="printFooter" isFixed={areWordsFixed} />
      <SeparatorLine />
      <Entry state={state} title="paperCopies" name="printCount" isNumeric />
      <SeparatorLine />
      <PaperRows state={state} />
      <SeparatorLine height={30} transparent />
    </KeyboardAwareScrollView>
  );
});

interface ColumnProps extends StateProps {
  column: BillPrintConfigItem;
}

const ColumnRow = observer(function ColumnRow({ state, column }: ColumnProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { colsname, weight, defaultWeight } = column;

  // Opens with the column's own weight, or empty if it has none. The row itself shows weight ||
  // defaultWeight, so a weight of 0 appears there as the default: with 0 and a default of 30 the
  // row says 30.
  function editWeight() {
    const title = spaced(colsname, t('printWidthWeights'));
    NumberInputDialog.show({
      title,
      subTitle: String(weight ?? ''),
      hint: fieldHint(title),
      minNumber: 0,
      // The dialog gives text, so it is turned into a number before it goes into the column.
      onConfirm: (value) => column.change({ weight: Number(value) }),
    });
  }

  return (
    <>
      <View style={styles.row}>
        <LabelledSwitch
          style={styles.words}
          value={column.enable}
          disabled={state.isColumnFixed(column.col.name)}
          accessibilityLabel={colsname}
          onValueChange={(enable) => column.change({ enable })}
        >
          <Text style={styles.title}>{colsname}</Text>
          {column.enableEditWeight ? (
            <TouchableOpacity
              accessibilityRole="button"
              accessibilityLabel={spaced(colsname, t('printWidthWeights'))}
              hitSlop={10}
              onPress={editWeight}
            >
              <Text style={styles.weight}>{weight || defaultWeight}</Text>
            </TouchableOpacity>
          ) : null}
        </LabelledSwitch>
      </View>
      <SeparatorLine />
    </>
  );
});

/**
 * The switch is locked while sizes are printed as columns, because that layout decides how sizes
 * are spread over the lines.
 */
const SeparateLines = observer(function SeparateLines({ state }: StateProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { isClothesIndustry, spec1, spec2 } = stores.commonStore;
  // The tip names the shop's own two specifications in the clothing trade and uses a general word
  // otherwise.
  const specNameStr = isClothesIndustry
    ? listed([spec1.name, spec2.name], '，')
    : t('specifications');
  return (
    <>
      <FormSwitchCell
        title={t('enableSeparateLinePrint')}
        value={state.settings.enableSeparateLinePrint}
        editable={!state.hasSizeHead}
        onValueChange={(flag) => state.setSeparateLines(flag)}
      />
      <Text style={styles.tip}>{t('enableSeparateLinePrintTip', { specNameStr })}</Text>
    </>
  );
});

const SizeHead = observer(function SizeHead({ state }: StateProps) {
  const { isDefault } = stores.commonStore.spec2;
  // printSizeHead is '0' for off, '1' for grouping by dress code and '2' for grouping by size or
  // specification group. Switching on starts with '1'.
  const { hasSizeHead, printSizeHead } = state;
  const bySize = t(isDefault ? 'groupBySizeGroup' : 'groupBySpecGroup');

  function choose() {
    const options = [t('groupByDressCode'), bySize];
    // The place in the list counts from 0, so the first option saves '1' and the second '2'. A new
    // option has to keep this order.
    ActionSheet.showActionSheetWithOptions({ title: t('selGroupMode'), options }, (place) =>
      state.setSizeHead(String(place + 1)),
    );
  }

  return (
    <>
      <SeparatorLine height={10} transparent />
      <FormSwitchCell
        title={t(isDefault ? 'sizeHeaderPrintMode' : 'specHeaderPrintMode')}
        value={hasSizeHead}
        onValueChange={(flag) => state.setSizeHead(flag ? '1' : '0')}
      />
      {hasSizeHead ? (
        <Choice
          title={t('groupMode')}
          value={printSizeHead === '2' ? bySize : t('groupByDressCode')}
          onPress={choose}
        />
      ) : null}
    </>
  );
});

interface EntryProps extends StateProps {
  title: TextKey;
  /**
   * The key under which the value is kept in the settings map, such as printCount.
   */
  name: string;
  isNumeric?: boolean;
  isFixed?: boolean;
}

/** A text or number for all papers of the kind. */
const Entry = observer(function Entry(props: EntryProps) {
  const { state, title, name, isNumeric, isFixed } = props;
  const { settings } = state;
  // A number that was never set shows as 1 in the row, while the dialog opens empty.
  const value = settings.setting.get(name);

  // Gives the message for a wrong entry, or undefined if it is fine. Texts pass without a check;
  // for copies, 0 and 5 are refused and 1 to 4 accepted.
  function findFault(text: string) {
    if (!isNumeric) return undefined;
    if (!NumberUtl.isNumber(text)) return t('please_enter_number');
    return Number(text) < 1 || Number(text) > MOST_COPIES ? t('inputZeroToFour') : undefined;
  }

  return (
    <Choice
      title={t(title)}
      value={String(value ?? (isNumeric ? 1 : ''))}
      isFixed={isFixed}
      onPress={() =>
        PromptInputDialog.show({
          title: t(title),
          defaultText: String(value ?? ''),
          hint: fieldHint(t(title)),
          keyboardType: isNumeric ? 'numeric' : undefined,
          maxLength: 60,
          findFault,
          // Cuts off decimals after the check, so 2.7 is kept as 2 copies.
          onConfirm: (text) => settings.setValue(name, isNumeric ? Math.trunc(Number(text)) : text),
        })
      }
    />
  );
});

const PaperRows = observer(function PaperRows({ state: { settings } }: StateProps) {
  const { ticketPaperInterval, numberOfPageNotPrintBarcode } = settings;

  function chooseInterval() {
    // Built from SECONDS in the same order, so the chosen place leads back to the value: place 2
    // means 3 seconds.
    const options = SECONDS.map((seconds) => spaced(seconds, t('second')));
    ActionSheet.showActionSheetWithOptions({ title: t('tPIntervalTime'), options }, (place) =>
      settings.setTicketPaperInterval(SECONDS[place]),
    );
  }

  function choosePage() {
    PromptInputDialog.show({
      title: t('qRCodeNotPrintedAtXPage'),
      defaultText: String(numberOfPageNotPrintBarcode),
      keyboardType: 'numeric',
      allowNegative: false,
      // Any number passes, including 0, which the row shows as "no page" because it is falsy.
      findFault: (text) => (NumberUtl.isNumber(text) ? undefined : t('pleaseInputNumber')),
      onConfirm: (text) => settings.setPageWithoutBarcode(Number(text)),
    });
  }

  return (
    <>
      <Choice
        title={t('tPIntervalTime')}
        value={spaced(ticketPaperInterval, t('second'))}
        onPress={chooseInterval}
      />
      <SeparatorLine />
      <Choice
        title={t('qRCodeNotPrintedAtXPage')}
        value={String(numberOfPageNotPrintBarcode || t('noPage'))}
        onPress={choosePage}
      />
    </>
  );
});

interface ChoiceProps {
  title: string;
  value: string;
  isFixed?: boolean;
  onPress: () => void;
}

/**
 * The row that the choices and entries above share. isFixed is turned round into editMode, so
 * leaving it out means that the row can be edited.
 */
function Choice({ title, value, isFixed, onPress }: ChoiceProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TextWithArrowView
      textName={title}
      textValue={value}
      itemStyle={styles.choice}
      editMode={!isFixed}
      onArrowClick={onPress}
    />
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const paddingLeft = 16;
  const paddingRight = 16;
  // Rows scale with the screen, while the switch inside asks for at least 44, which keeps it large
  // enough to touch.
  return StyleSheet.create({
    save: text.link,
    words: { flex: 1, minHeight: 44, flexDirection: 'row', alignItems: 'center' },
    row: {
      height: 44 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'center',
      gap: 16,
      paddingLeft,
      paddingRight,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.value, flex: 1 },
    weight: {
      ...text.value,
      minWidth: 36,
      textAlign: 'center',
      textDecorationLine: 'underline',
      color: colors.qk_primaryColor,
    },
    tip: {
      ...text.note,
      paddingLeft,
      paddingRight,
      paddingBottom: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    choice: { paddingLeft, paddingRight },
  });
}
