import { observer } from 'mobx-react-lite';
import { Component, type ReactNode, useEffect, useRef } from 'react';
import {
  type StyleProp,
  StyleSheet,
  Text,
  TouchableOpacity,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import type { KeyboardAwareScrollViewRef } from 'react-native-keyboard-controller';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '../../core/texts/i18n';
import { interactions } from '../../platform/interactions';
import { ConfirmButton } from '../form/ConfirmButton';
import { endEditing } from '../form/endEditing';
import { FormScroll } from '../form/FormScroll';
import { keepFocus } from '../form/keepFocus';
import { NumberInput } from '../form/NumberInput';
import { plainField } from '../form/plainField';
import { Switch } from '../form/Switch';
import { Touchable } from '../form/Touchable';
import { IconFont } from '../icons/IconFont';
import { Toast } from '../popup/Toast';
import { ScreenScale } from '../theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { choicePage } from './choicePage';
import type { DateBounds } from './dateBounds';
import { FilterType } from './FilterType';
import { ShopMultiSelect } from './ShopMultiSelect';
import { SlideFilterDateItem } from './SlideFilterDateItem';
import { SlideFilterGridItem } from './SlideFilterGridItem';
import { SlideFilterInputItem } from './SlideFilterInputItem';
import { type PageItem, type RangeItem, type SlideFilterItem, withChoice } from './SlideFilterItem';
import { type LazyOptions, SlideFilterStore } from './SlideFilterStore';

interface Navigation {
  // biome-ignore lint/suspicious/noExplicitAny: the navigation of any screen
  navigate(...route: any[]): void;
  goBack(): void;
  isFocused?(): boolean;
  addListener?(event: 'focus', listener: () => void): () => void;
}

export interface SlideFilterProps {
  dataSource: readonly SlideFilterItem[];
  /** Keeps what was chosen for longer than the screen stands. */
  store?: SlideFilterStore;
  /** Loaders of the options that come without, by item key. */
  lazyLoadOptions?: LazyOptions;
  // biome-ignore lint/suspicious/noExplicitAny: the values have the shapes of their kinds
  onValueChanged?: (values: Record<string, any>) => void;
  navigation: Navigation;
  theme?: Theme;
  itemStyle?: StyleProp<ViewStyle>;
  onDismiss?: () => void;
  onResetPress?: () => void;
  /** Opens the page on which the user chooses the filters shown. */
  onConfigFilterParams?: () => void;
}

/**
 * The filter panel at the right edge of a screen, opened with `show()`. Panels that extend it
 * replace `confirm` and `reset`; the buttons call whatever stands there.
 */
export class SlideFilterComponent<
  Props extends SlideFilterProps = SlideFilterProps,
> extends Component<Props> {
  slideFilterStore = this.props.store ?? new SlideFilterStore();
  /** How far down the user is in a long panel. */
  place = 0;
  /** The panel's own route while it is open. */
  private route?: Navigation;

  constructor(props: Props) {
    super(props);
    if (props.store) this.slideFilterStore.follow(props.dataSource);
    else this.slideFilterStore.updateOriginalDataSource(props.dataSource);
  }

  override componentDidUpdate(previous: Props) {
    if (previous.dataSource !== this.props.dataSource) {
      this.slideFilterStore.follow(this.props.dataSource);
      if (this.route) this.slideFilterStore.refill();
    }
  }

  show = () => {
    this.place = 0;
    this.present();
  };

  private present() {
    this.slideFilterStore.lazyLoadOptions = this.props.lazyLoadOptions ?? {};
    this.slideFilterStore.open();
    this.props.navigation.navigate('SideModalScreen', {
      renderContent: (route: Navigation) => <Panel panel={this} route={route} />,
    });
  }

  confirm = () => {
    if (!this.route) return;
    this.handOn(() => this.close());
  };

  confirmWithoutBack = () => this.handOn(() => {});

  reset = () => {
    this.slideFilterStore.reset();
    this.props.onResetPress?.();
  };

  cleanCache = () => this.slideFilterStore.cleanCache();

  handleOpened(route: Navigation) {
    this.route = route;
  }

  handleClosed(route: Navigation) {
    if (this.route === route) this.route = undefined;
    this.props.onDismiss?.();
  }

  private handOn(close: () => void) {
    try {
      endEditing();
      for (const item of this.slideFilterStore.showDataSource) {
        this.checkInputText(item, false);
      }
      close();
      this.props.onValueChanged?.(this.slideFilterStore.confirm());
    } catch (error) {
      Toast.show((error as Error).message ?? '');
    }
  }

  /** Goes back once for each opening: a second tap must not leave the screen below. */
  private close() {
    const { route } = this;
    this.route = undefined;
    if (route?.isFocused?.() !== false) route?.goBack();
  }

  /** Empties the tested end of a range that runs backwards, and says so. */
  checkInputText(item: SlideFilterItem, isMin: boolean) {
    if (item.filterType !== FilterType.RangeInput) return;
    const { min, max } = item.result ?? {};
    if (!min || !max || !(Number(min) > 0) || !(Number(max) > 0)) return;
    if (Number(min) <= Number(max)) return;
    this.slideFilterStore.setResult(item.key, { min, max, [isMin ? 'min' : 'max']: '' });
    throw new Error(t(isMin ? 'minAboveMax' : 'maxBelowMin'));
  }

  clearWithKey(key: string) {
    this.slideFilterStore.setResult(key, undefined);
  }

  /** The panel makes room for the page of the item and returns after it, as it was entered. */
  async jumpToFilterPage(item: SlideFilterItem) {
    const { slideFilterStore: store, props, route } = this;
    const isOpen = () => this.route === route && route?.isFocused?.() !== false;
    try {
      const options = await store.loadOptionsOf(item);
      if (!isOpen()) return;
      const items = store.items;
      let isAway = true;
      const comeBack = () => {
        if (isAway) interactions.after(() => this.present());
        isAway = false;
      };
      const page = choicePage({ ...item, options }, (choice) => {
        store.cacheDataSource = items.map((other) =>
          other.key === item.key ? withChoice(other, choice) : other,
        );
        if (item.filterType === FilterType.CustomerLabelType) {
          store.customerLabelData = choice.selectItems ?? [];
        }
        // The page goes back after its answer.
        comeBack();
      });
      store.cacheDataSource = items;
      this.close();
      props.navigation.navigate(page.route, page.params);
      // The closed panel leaves its screen in front for a moment.
      interactions.after(() => {
        const stop = props.navigation.addListener?.('focus', () => {
          stop?.();
          comeBack();
        });
      });
    } catch (error) {
      if (isOpen()) Toast.show((error as Error).message ?? '');
    }
  }

  renderTitle({ title, subTitle }: Pick<SlideFilterItem, 'title' | 'subTitle'>): ReactNode {
    return <SectionTitle title={title} subTitle={subTitle} />;
  }

  renderFooter(): ReactNode {
    return <Footer panel={this} />;
  }

  renderSlider(): ReactNode {
    return <Slider panel={this} />;
  }

  override render(): ReactNode {
    return null;
  }
}

interface PanelProps {
  // biome-ignore lint/suspicious/noExplicitAny: panels that extend this one have props of their own
  panel: SlideFilterComponent<any>;
}

function Panel({ panel, route }: PanelProps & { route: Navigation }) {
  useEffect(() => {
    panel.handleOpened(route);
    return () => panel.handleClosed(route);
  }, [panel, route]);
  return panel.renderSlider();
}

const Slider = observer(function Slider({ panel }: PanelProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { top, bottom } = useSafeAreaInsets();
  const { itemStyle, onConfigFilterParams } = panel.props;
  const width = useWindowDimensions().width < WIDE ? 274 : 320;
  const items = useRef<KeyboardAwareScrollViewRef>(null);
  // Whoever comes back from the page of an item finds it where he left it.
  const place = useRef(panel.place);
  return (
    <View style={[styles.panel, { width, paddingTop: top + 8, paddingBottom: bottom }]}>
      <FormScroll
        ref={items}
        style={styles.items}
        scrollEventThrottle={16}
        onLayout={() => {
          if (place.current) items.current?.scrollTo({ y: place.current, animated: false });
          place.current = 0;
        }}
        onScroll={({ nativeEvent }) => {
          // A browser tells of a panel that is gone that it stands at its beginning.
          if (items.current) panel.place = nativeEvent.contentOffset.y;
        }}
      >
        {panel.slideFilterStore.showDataSource.map((item) => (
          <View
            key={item.key}
            style={[itemStyle, item.filterType === FilterType.CheckBoxType && styles.onOff]}
          >
            {panel.renderTitle(item)}
            <ItemRow panel={panel} item={item} />
          </View>
        ))}
      </FormScroll>
      {onConfigFilterParams ? (
        <Touchable
          hitSlop={5}
          style={styles.config}
          accessibilityRole="button"
          onPress={onConfigFilterParams}
        >
          <Text style={styles.configText}>{t('configFilter')}</Text>
        </Touchable>
      ) : null}
      {panel.renderFooter()}
    </View>
  );
});

function SectionTitle({ title, subTitle }: Pick<SlideFilterItem, 'title' | 'subTitle'>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.titleRow}>
      <View style={styles.titleBar} />
      <Text style={styles.title}>
        {title}
        {subTitle ? <Text style={styles.subTitle}>{subTitle}</Text> : null}
      </Text>
    </View>
  );
}

function Footer({ panel }: PanelProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    // Leaving a range would empty its wrong end before `confirm` sees it, and close the panel.
    <View style={styles.footer} {...keepFocus}>
      <TouchableOpacity
        style={styles.reset}
        accessibilityRole="button"
        onPress={() => panel.reset()}
      >
        <Text style={styles.resetText}>{t('reset')}</Text>
      </TouchableOpacity>
      <ConfirmButton style={styles.confirm} title={t('confirm')} onPress={() => panel.confirm()} />
    </View>
  );
}

interface RowProps extends PanelProps {
  item: SlideFilterItem;
}

function ItemRow({ panel, item }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { key, options = [] } = item;
  const setResult = (result: SlideFilterItem['result']) =>
    panel.slideFilterStore.setResult(key, result);

  switch (item.filterType) {
    case FilterType.DateType:
      return (
        <SlideFilterDateItem
          dateStart={item.result?.start}
          dateEnd={item.result?.end}
          showExt={item.showExt}
          precision={item.precision}
          dataType={item.dataType}
          startDisabled={item.startDisabled}
          onDateSelectChanged={(days) => setResult(days.start || days.end ? days : undefined)}
          usual={panel.slideFilterStore.usualOf(key) as DateBounds | undefined}
        />
      );
    case FilterType.InputType:
      return (
        <SlideFilterInputItem
          defaultValue={item.result}
          keyboardType={item.keyboardType ?? 'default'}
          dateType={item.dateType}
          showExt={item.showExt}
          maxLength={item.maxLength}
          dataType={item.dataType}
          isShowDefault={item.isShowDefault}
          onInputDidChanged={setResult}
        />
      );
    case FilterType.RangeInput:
      return <RangeRow panel={panel} item={item} />;
    case FilterType.RadioType:
    case FilterType.MultiSelectType:
      return (
        <SlideFilterGridItem
          enableMulti={item.filterType === FilterType.MultiSelectType}
          options={options}
          defaultSelectedItems={item.result ?? []}
          onSelectChanged={setResult}
        />
      );
    case FilterType.CheckBoxType:
      return (
        <View style={styles.switchRow}>
          <Switch
            value={Boolean(item.result)}
            onValueChange={setResult}
            accessibilityLabel={item.title}
          />
        </View>
      );
    case FilterType.MultiSelectShop:
      return (
        <View style={styles.shopBox}>
          <ShopMultiSelect
            multiple={item.enableMulti}
            options={options}
            value={item.result}
            onChange={setResult}
            showReset={false}
            hideArrow
            fullScreenWidth={false}
            style={styles.shopTrigger}
            textStyle={styles.shopText}
          />
        </View>
      );
    default:
      return <JumpRow panel={panel} item={item} />;
  }
}

function RangeRow({ panel, item }: PanelProps & { item: RangeItem }) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { key, result, placeholder, keyboardType = 'numeric' } = item;

  function handleBlur(isMin: boolean) {
    const current = panel.slideFilterStore.dataSource.get(key);
    try {
      if (current) panel.checkInputText(current, isMin);
    } catch (error) {
      Toast.show((error as Error).message);
    }
  }

  const field = (end: 'min' | 'max') => (
    <NumberInput
      style={styles.rangeInput}
      value={result?.[end] ?? ''}
      placeholder={placeholder?.[end]}
      accessibilityLabel={`${item.title} ${end}`}
      placeholderTextColor={theme.colors.qk_quaternaryInfoColor}
      selectionColor={theme.colors.qk_primaryColor}
      keyboardType={keyboardType}
      canBeNegative
      maxLength={13}
      onChangeText={(text) => panel.slideFilterStore.setResult(key, { ...result, [end]: text })}
      onBlur={() => handleBlur(end === 'min')}
    />
  );

  return (
    <View style={styles.bar}>
      {field('min')}
      <Text style={styles.rangeTo}>{t('rangeTo')}</Text>
      {field('max')}
    </View>
  );
}

function JumpRow({ panel, item }: PanelProps & { item: PageItem }) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const text = item.result?.name;
  const classCount = String(item.result?.key ?? '').split(',').length;
  const shown =
    item.filterType === FilterType.GoodsClass && classCount > 1
      ? t('categoryCount', { count: classCount })
      : text;
  const unset = item.options?.find(({ key }) => String(key) === '-1')?.title;
  return (
    <Touchable
      hitSlop={4}
      style={[styles.bar, styles.jump]}
      accessibilityRole="button"
      accessibilityLabel={item.title}
      onPress={() => panel.jumpToFilterPage(item)}
    >
      <Text style={[styles.jumpText, !shown && styles.anyText]} numberOfLines={1}>
        {shown || unset || t('all')}
      </Text>
      {item.filterType === FilterType.Spu && text ? (
        <Touchable
          hitSlop={10}
          accessibilityLabel={t('clear')}
          onPress={() => panel.clearWithKey(item.key)}
        >
          <IconFont name="ic_clear" size={14} color={theme.colors.qk_tertiaryInfoColor} />
        </Touchable>
      ) : (
        <IconFont name="ic_arrow_10" size={10} color={theme.colors.qk_tertiaryInfoColor} />
      )}
    </Touchable>
  );
}

/** There the panel has a scroll bar, and room for it. */
const WIDE = 600;

function getStyles(theme: Theme) {
  const { colors } = theme;
  const roles = texts(theme);
  return StyleSheet.create({
    panel: {
      height: '100%',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    items: { flex: 1 },
    titleRow: { flexShrink: 1, flexDirection: 'row', alignItems: 'center' },
    titleBar: {
      width: 3,
      height: 20,
      marginVertical: 5,
      marginLeft: 11,
      marginRight: 9,
      backgroundColor: colors.qk_secondaryButtonBorderColor,
    },
    title: { ...roles.value, flexShrink: 1 },
    subTitle: { ...roles.note, color: colors.qk_secondaryInfoColor },
    bar: {
      height: 36,
      marginHorizontal: 9,
      marginBottom: 9,
      borderRadius: 6,
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_tertiarySeparatorColor,
    },
    rangeInput: {
      ...roles.body,
      flex: 1,
      minWidth: 0,
      height: 26,
      margin: 5,
      ...plainField,
      paddingHorizontal: 10,
      borderRadius: 4,
      backgroundColor: colors.qk_secondaryBackgroundColor,
      color: colors.qk_primaryInfoColor,
    },
    rangeTo: { fontSize: ScreenScale.fontSize(11), color: colors.qk_tertiaryInfoColor },
    jump: { paddingHorizontal: 10 },
    jumpText: { ...roles.body, flex: 1, color: colors.qk_primaryInfoColor },
    anyText: { color: colors.qk_tertiaryInfoColor },
    onOff: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
    },
    switchRow: { marginHorizontal: 9 },
    shopBox: { marginHorizontal: 9, marginBottom: 9 },
    shopTrigger: {
      width: '100%',
      height: 36,
      marginHorizontal: 0,
      paddingHorizontal: 5,
      borderRadius: 6,
      backgroundColor: colors.qk_tertiarySeparatorColor,
    },
    shopText: {
      ...roles.body,
      flex: 1,
      maxWidth: '100%',
      height: 26,
      lineHeight: 26,
      paddingHorizontal: 5,
      borderRadius: 4,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
      color: colors.qk_primaryInfoColor,
    },
    config: { height: 34, alignItems: 'center', justifyContent: 'center' },
    configText: { ...roles.note, color: colors.qk_primaryColor },
    footer: {
      flexDirection: 'row',
      paddingVertical: 6,
      paddingRight: 12,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    reset: { flex: 1, height: 44, alignItems: 'center', justifyContent: 'center' },
    resetText: { ...roles.name, color: colors.qk_secondaryInfoColor },
    confirm: { flex: 1 },
  });
}
