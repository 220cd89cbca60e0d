import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { KeyboardAvoidingView, StyleSheet, Text, View } from 'react-native';
import { ListFilters } from '../../components/filter/ListFilters';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { loadInBackground } from '../../core/loading/loadAgain';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { OwnShop } from './OwnShop';
import type { SuggestionListStore } from './SuggestionListStore';

interface Props extends Pick<ScreenProps, 'navigation' | 'route'> {
  title: string;
  store: SuggestionListStore<unknown, unknown>;
  /** The list, and what is done with it. */
  children: ReactNode;
  bar: ReactNode;
}

const { funcSetting, goods } = Features;

/** A list of suggestions: by which rule they were made, and how the list is searched. */
export const SuggestionPage = observer(function SuggestionPage(props: Props) {
  const { title, store, navigation, route, children, bar } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const maySet = [funcSetting.setting, goods.statisticalStock].some(PermissionSvc.hasPermission);

  function openRule() {
    const onSaved = () => {
      loadInBackground(() => store.loadRule());
      store.reload().catch(showError);
    };
    navigation.navigate('OperationRuleScreen', { type: store.type, onSaved });
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        navigationRightItem={maySet ? t('suggestionRule') : undefined}
        onRightClickHandler={openRule}
      />
      <DuoContentSafeAreaView>
        <KeyboardAvoidingView behavior="padding" style={styles.fill}>
          <OwnShop />
          {store.ruleTips.length ? (
            <View style={styles.tips}>
              {store.ruleTips.map((tip) => (
                <Text key={tip} style={styles.tip}>
                  {tip}
                </Text>
              ))}
            </View>
          ) : null}
          <ListFilters
            store={store}
            navigation={navigation}
            historyKey={route.name}
            hint={t('searchByNameDresscode')}
            showScan={false}
          />
          <Page>{children}</Page>
          {bar}
        </KeyboardAvoidingView>
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    fill: { flex: 1 },
    tips: {
      gap: 4,
      paddingHorizontal: 16,
      paddingVertical: 8,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
    tip: { ...texts(theme).note, color: colors.qk_secondaryInfoColor },
  });
}
