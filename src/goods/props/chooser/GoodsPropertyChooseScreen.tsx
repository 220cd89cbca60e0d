/*
 * Shows the entries of one goods property in a searchable list, hands the pressed one to the
 * caller and goes back. A PropertyChoiceStore made for the route's key holds the entries, the
 * filter and the recent choices, and the screen observes it, so it draws again as they change.
 * Rows and chips send their presses up to the screen, which checks the permission before an edit,
 * a stop or a start and leaves the work to the store. Editing happens on a separate screen where
 * the property has one, otherwise in a prompt for the name.
 */
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { SearchView } from '../../../components/filter/SearchView';
import { FormSwitchCell } from '../../../components/form/FormSwitchCell';
import { HighlightText } from '../../../components/form/HighlightText';
import { Touchable } from '../../../components/form/Touchable';
import { UseGuideView } from '../../../components/guide/UseGuideView';
import { RefreshableList } from '../../../components/list/RefreshableList';
import { RefreshState } from '../../../components/list/RefreshState';
import { SeparatorLine } from '../../../components/list/SeparatorLine';
import { SwipeRow } from '../../../components/list/SwipeRow';
import { PromptInputDialog } from '../../../components/popup/PromptInputDialog';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { EventBus } from '../../../core/events/EventBus';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { SaveKey } from '../../../core/saving/SaveKey';
import { t } from '../../../core/texts/i18n';
import { captioned, fieldHint } from '../../../core/texts/punctuation';
import { TextUtl } from '../../../core/texts/TextUtl';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { askToStopClass } from '../../classes/askToStopClass';
import type { GoodPropsType } from '../GoodPropsType';
import type { PropsEntry } from '../PropsEntry';
import { propertyKinds } from '../propertyKinds';
import { PropertyChoiceStore } from './PropertyChoiceStore';

interface Params {
  /** Which property of the goods is chosen. */
  key: string;
  /**
   * Also serves as the title and the hint of the name prompt.
   */
  title?: string;
  /**
   * Takes away only the button in the header; entries can still be edited and stopped by swiping.
   */
  hideAdd?: boolean;
  /** Gets null when the goods shall have none. */
  itemSelectedHandler?: (entry: (PropsEntry & { name: string }) | null) => void;
}

interface Editor {
  editor: string;
  /**
   * Without a right, mayChange lets everyone through.
   */
  right?: string;
}

const CLASS_EDITOR: Editor = { editor: 'EditCategoryScreen', right: Features.goodsClass.edit };

/** Where the entries are edited; those of the other dictionaries have a name and no more. */
const editorOf = ({ key, typeId }: PropertyChoiceStore): Editor | undefined =>
  key === 'class' ? CLASS_EDITOR : propertyKinds[String(typeId) as GoodPropsType];

/**
 * The id 0 marks the choice of none: choose turns it into null, and its row can't be swiped. The
 * flag must be 1, or a press on the row would try to start it instead of choosing it.
 */
const noValue: PropsEntry = { id: 0, codeName: '', codeValue: -1, flag: 1 };

/** Chooses the brand, the season or any other property of goods. */
export const GoodsPropertyChooseScreen = observer(function GoodsPropertyChooseScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { key, title = '', hideAdd, itemSelectedHandler } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  // The initializer runs once for a mounted screen, so filter and entries survive each new
  // drawing.
  const [store] = useState(() => new PropertyChoiceStore(key));
  // Only a pull shows the spinner; the refresh on opening runs without one.
  const [isPulled, setIsPulled] = useState(false);
  // A ref changes at once, without waiting for another drawing, so a quick second press already
  // finds it set.
  const isChosen = useRef(false);
  const { typeId, items, filterText, commonItems } = store;

  // Fills the list on opening and reads it again on each sync event of this dictionary. The event
  // calls list, which reads only the device, because refresh would ask for another sync.
  // EventBus.on gives back the function that ends the subscription, and the effect returns it as
  // its cleanup.
  useEffect(() => {
    store.refresh().catch(showError);
    const event = `SYNC_DICT_${typeId}`;
    const follow = () => store.list().catch(() => undefined);
    return EventBus.on(event, follow);
  }, [store, typeId]);

  // The error is caught before the spinner is switched off, so a failed refresh ends the spinner
  // too.
  async function pull() {
    setIsPulled(true);
    await store.refresh().catch(showError);
    setIsPulled(false);
  }

  // Only the first press counts. Without that guard, a double press would call the handler twice
  // and go back two screens. The choice of none isn't recorded among the recent ones, and a
  // failure to record is ignored, since the choice itself doesn't depend on it.
  const choose = useCallback(
    (item: PropsEntry) => {
      if (isChosen.current) return;
      isChosen.current = true;
      if (item.id) store.choose(item).catch(() => undefined);
      itemSelectedHandler?.(item.id ? { ...item, name: item.codeName } : null);
      navigation.goBack();
    },
    [store, itemSelectedHandler, navigation],
  );

  // Undefined for a property without an editor screen; edit then asks for the name in a prompt.
  const target = editorOf(store);

  // Tells the user when the right is missing, so callers just return on false.
  function mayChange() {
    const isAllowed = !target?.right || PermissionSvc.hasPermission(target.right);
    if (!isAllowed) Toast.show(t('hasNoPermission'));
    return isAllowed;
  }

  // The permission comes first, so nobody is asked to confirm what they may not do. Only classes
  // ask through askToStopClass, and a refusal there leaves the entry in use.
  async function stop(entry: PropsEntry) {
    if (!mayChange() || (key === 'class' && !(await askToStopClass(entry.id)))) return;
    store.stop(entry).catch(showError);
  }

  function start(entry: PropsEntry) {
    if (mayChange()) store.start(entry).catch(showError);
  }

  // Without an entry it adds a new one, with an entry it changes that one.
  function edit(entry?: PropsEntry) {
    if (!mayChange()) return;
    if (!target) {
      // Made outside onConfirm, so repeated confirmations of one prompt share the same key, while
      // each newly opened prompt gets its own.
      const saveKey = new SaveKey();
      PromptInputDialog.show({
        title,
        hint: fieldHint(title),
        defaultText: entry?.codeName,
        maxLength: 30,
        noDismissWhenCheckFail: true,
        // Text of nothing but spaces is refused with a tip and false. Other text is trimmed, and
        // the promise of saveEntry is returned, so its rejection reaches the dialog.
        async onConfirm(text) {
          if (text.trim()) return store.saveEntry(text.trim(), saveKey, entry);
          Toast.show(t('addCheckTips'));
          return false;
        },
      });
      return;
    }
    const mode = entry ? 'edit' : 'add';
    // The entry once more as a pair of code and value, for example code 7 with its name; undefined
    // when adding.
    const info = entry && { item: { code: entry.id, value: entry.codeName } };
    // The editor saves on its own, so the store learns of the change only through this callback.
    const onSaveCb = () => store.refresh().catch(showError);
    navigation.navigate(target.editor, { type: mode, mode, item: entry, info, onSaveCb });
  }

  // The choice of none stays on top whatever the filter finds, so the list is never empty. The
  // recent choices give way as soon as a filter text is entered. The filter text is passed as
  // extraData because the rows highlight it, though it isn't part of their data.
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        navigationRightItem={hideAdd ? undefined : t('add')}
        onRightClickHandler={() => edit()}
        enableBackToHome="ask"
      />
      <DuoContentSafeAreaView>
        <UseGuideView
          title={t('swipeLeftToEdit')}
          storageKey={`swipe-left-to-edit-and-stop-goods-attrs-${key}`}
          rowCount={items.length}
        />
        <View style={styles.search}>
          <SearchView
            hint={t('searchByNameOrRemark')}
            historyKey={`GoodsPropertyChooseScreen${key}`}
            throttleTime={0}
            onTextChange={store.setFilterText}
          />
        </View>
        {store.canShowStopped ? (
          <FormSwitchCell
            title={t('showDisabledOnes')}
            value={store.showsStopped}
            onValueChange={store.setShowsStopped}
          />
        ) : null}
        {!filterText && commonItems.length ? (
          <CommonChoices items={commonItems} onChoose={choose} />
        ) : null}
        <RefreshableList
          data={[noValue, ...items]}
          extraData={filterText}
          estimatedItemSize={44}
          keyExtractor={({ id }: PropsEntry) => String(id)}
          refreshState={isPulled ? RefreshState.HeaderRefreshing : RefreshState.Idle}
          onHeaderRefresh={pull}
          ItemSeparatorComponent={SeparatorLine}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item }: { item: PropsEntry }) => (
            <ChoiceRow
              item={item}
              filterText={filterText}
              onChoose={choose}
              onEdit={edit}
              onStop={stop}
              onStart={start}
            />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface RowProps {
  item: PropsEntry;
  /**
   * Used only to highlight the matches; the items arrive already filtered.
   */
  filterText: string;
  onChoose: (item: PropsEntry) => void;
  onEdit: (item: PropsEntry) => void;
  onStop: (item: PropsEntry) => void;
  /**
   * Called by a press on a stopped row, which therefore can't be chosen until it has been started.
   */
  onStart: (item: PropsEntry) => void;
}

/** A press chooses the entry, or starts one that was stopped. */
function ChoiceRow({ item, filterText, onChoose, onEdit, onStop, onStart }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { id, codeName, rem } = item;
  // Anything other than 1 counts as stopped, as in the store's isInUse.
  const isStopped = item.flag !== 1;
  // The typed text alone wouldn't mark a name found by its pinyin, so the result of pyMatchFunc
  // for the name joins it. An empty filter highlights nothing.
  const keywords = filterText ? [filterText, TextUtl.pyMatchFunc(codeName, filterText)] : [];
  // Offered only on entries in use with a real id. A stopped one has no swipe actions and shows
  // the start label instead.
  const actions = [
    { text: t('edit'), isSafe: true, onPress: () => onEdit(item) },
    { text: t('stopUsing'), onPress: () => onStop(item) },
  ];
  return (
    <SwipeRow rightActions={id && !isStopped ? actions : undefined}>
      <TouchableOpacity
        style={[styles.row, isStopped && styles.stopped]}
        accessibilityRole="button"
        onPress={() => (isStopped ? onStart : onChoose)(item)}
      >
        {id ? (
          <HighlightText style={styles.name} text={codeName} keywords={keywords} />
        ) : (
          <Text style={styles.none}>{t('noPropertyValue')}</Text>
        )}
        {rem ? (
          <HighlightText
            style={styles.remark}
            numberOfLines={1}
            text={captioned(t('remark'), rem, ':')}
            keywords={keywords}
          />
        ) : null}
        {isStopped ? <Text style={styles.start}>{t('startUse')}</Text> : null}
      </TouchableOpacity>
    </SwipeRow>
  );
}

interface CommonProps {
  /**
   * In the order of the store, the newest choice first; the screen leaves the strip out when there
   * are none.
   */
  items: PropsEntry[];
  /**
   * The same callback as for the rows, so a chip also ends the screen and moves its entry to the
   * front of the recent ones.
   */
  onChoose: (item: PropsEntry) => void;
}

/** What this user chose last. */
function CommonChoices({ items, onChoose }: CommonProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.common}>
      <Text style={styles.commonLabel}>{t('commonUse')}</Text>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.chips}
      >
        {items.map((item) => (
          <Touchable
            key={item.id}
            hitSlop={7}
            style={styles.chip}
            accessibilityRole="button"
            onPress={() => onChoose(item)}
          >
            <Text style={styles.chipText} numberOfLines={1}>
              {item.codeName}
            </Text>
          </Touchable>
        ))}
      </ScrollView>
    </View>
  );
}

/**
 * Shared by the screen, its rows and the strip of recent choices. Stopped rows take the primary
 * background over the secondary one, which works because their style comes later in the array.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    search: { backgroundColor: colors.qk_secondaryBackgroundColor },
    row: {
      minHeight: 44,
      paddingHorizontal: 16,
      paddingVertical: 8,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    stopped: { backgroundColor: colors.qk_primaryBackgroundColor },
    start: { ...texts(theme).body, color: colors.qk_primaryColor },
    name: { ...texts(theme).value, flexShrink: 1 },
    none: { ...texts(theme).value, color: colors.qk_tertiaryInfoColor },
    remark: { ...texts(theme).note, flexShrink: 1 },
    common: {
      paddingLeft: 16,
      paddingVertical: 8,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
    },
    commonLabel: texts(theme).note,
    chips: { gap: 8, paddingRight: 16 },
    chip: {
      maxWidth: 140,
      height: 30,
      paddingHorizontal: 14,
      borderRadius: 15,
      justifyContent: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    chipText: texts(theme).body,
  });
}
