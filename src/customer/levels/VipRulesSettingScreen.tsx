/*
 * Puts the cards of all levels into one form and saves them together. The screen makes its own
 * VipEditStore, which holds whatever is typed until the save; the shared store of levels is only
 * loaded again, not edited. Opening, adding and saving each pass through hasEditPermission first.
 * A successful save calls back into the navigation and leaves the screen, while leaving with
 * changes goes through useUnsavedWork.
 */
import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import type { KeyboardAwareScrollViewRef } from 'react-native-keyboard-controller';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { endEditing } from '../../components/form/endEditing';
import { FormScroll } from '../../components/form/FormScroll';
import { useReading } from '../../components/list/useReading';
import { AppAlert } from '../../components/popup/AppAlert';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { LevelCard } from './LevelCard';
import { MAX_VIP_LEVEL_COUNT, VipEditStore } from './VipEditStore';
import type { VipRuleStore } from './VipRuleStore';

/**
 * How long a new card gets to be laid out before the form scrolls to it. Scrolling at once would
 * aim at the end as it was without the card.
 */
const LAID_OUT_MS = 120;

/** Edits the levels of membership, all at once. */
export const VipRulesSettingScreen = observer(function VipRulesSettingScreen(
  props: ScreenProps<{ store?: VipRuleStore } | undefined>,
) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const scroll = useRef<KeyboardAwareScrollViewRef>(null);
  // The function form of useState makes the store once. Made in the body, it would be a new one at
  // each render and lose what was typed. A store of levels in the route parameters goes before the
  // shared one.
  const [store] = useState(() => {
    const levels = route.params?.store ?? stores.vipStore;
    return new VipEditStore(levels, () => navigation.goBack());
  });
  const leave = useUnsavedWork({
    navigation,
    route,
    // A function, so that the answer is worked out when it is asked for and not at the last
    // render.
    hasChanges: () => store.isDirty,
  });

  // Tells the user about a missing right itself, so callers only have to stop.
  function hasEditPermission() {
    const mayEdit = PermissionSvc.hasPermission(Features.vip.edit);
    if (!mayEdit) AppAlert.alert(t('dontHavePre'));
    return mayEdit;
  }

  // Without the right nothing is loaded: after the message the screen goes back.
  const { unread } = useReading(async () => {
    if (hasEditPermission()) await store.loadRule();
    else navigation.goBack();
  });

  function onSaveVipClick() {
    endEditing();
    // Not awaited: postLevels shows a failed request itself, and success comes back through the
    // callback given to the store.
    if (hasEditPermission()) store.save();
  }

  function onAddLevelClick() {
    // addLevel returns false before the levels are loaded and when the list is full; then there is
    // no new card to scroll to.
    if (!hasEditPermission() || !store.addLevel()) return;
    setTimeout(() => scroll.current?.scrollToEnd({ animated: true }), LAID_OUT_MS);
  }

  // Save is offered only if there is at least one level. The add button needs loaded levels and
  // fewer than 10 of them; at 10 the limit text stands in its place.
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('vipLevelSet')}
        navigationRightItem={store.list.length ? t('save') : undefined}
        onRightClickHandler={onSaveVipClick}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FormScroll ref={scroll} contentContainerStyle={styles.list}>
          {store.list.map((level, index) => (
            <LevelCard key={level.localKey} store={store} level={level} index={index} />
          ))}
          {store.isLoaded ? null : unread}
          {store.isLoaded && store.list.length < MAX_VIP_LEVEL_COUNT ? (
            <DebouncedTouchable
              style={styles.add}
              accessibilityRole="button"
              onPress={onAddLevelClick}
            >
              <Text style={styles.addText}>{`+ ${t('vipLevelAdd')}`}</Text>
            </DebouncedTouchable>
          ) : null}
          {store.list.length >= MAX_VIP_LEVEL_COUNT ? (
            <Text style={styles.limit}>
              {t('vipLevelMaxCountTip', { count: MAX_VIP_LEVEL_COUNT })}
            </Text>
          ) : null}
        </FormScroll>
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The list centres its children, which matters for cards narrower than the screen. The add
  // button stretches itself instead, so its whole row can be tapped.
  return StyleSheet.create({
    list: { paddingTop: 12, paddingBottom: 42, gap: 12, alignItems: 'center' },
    add: { height: 50, alignSelf: 'stretch', alignItems: 'center', justifyContent: 'center' },
    addText: { ...text.note, color: colors.qk_redColor },
    limit: { ...text.caption, textAlign: 'center' },
  });
}
