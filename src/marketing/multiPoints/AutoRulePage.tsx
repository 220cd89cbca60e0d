import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormScroll } from '../../components/form/FormScroll';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { AutoRuleEditStore } from './AutoRuleEditStore';

interface Props extends Pick<ScreenProps, 'navigation' | 'route'> {
  store: AutoRuleEditStore;
  title: string;
  /** The header switches the rule on as well. */
  canEnable?: boolean;
  /** What this rule has besides its multiple. */
  children: ReactNode;
}

const LONGEST_MULTIPLE = 5;

/** The editor of an automatic multiple. */
export const AutoRulePage = observer(function AutoRulePage(props: Props) {
  const { navigation, route, store, title, canEnable, children } = props;
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  const { unread } = useReading(() => store.load());

  async function save() {
    endEditing();
    const fault = store.findFault();
    if (fault) {
      Toast.show(fault);
      return;
    }
    try {
      await withLoading(() => store.save(), t('isSaving'));
      Toast.success(t('saveSuccess'));
      navigation.goBack();
      EventBus.emit(EventTypes.SYNC_AUTO_MULTI_POINTS);
    } catch (error) {
      showError(error);
    }
  }

  async function disable() {
    try {
      await withLoading(() => store.disable());
      Toast.show(t('operateSuccess'));
      EventBus.emit(EventTypes.SYNC_AUTO_MULTI_POINTS);
    } catch (error) {
      showError(error);
    }
  }

  const { editable, canDisable, scoreTimes } = store;
  const switchText = canDisable ? t('stopUsing') : t('turnOnRule');
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        navigationRightItem={canDisable || (canEnable && editable) ? switchText : undefined}
        onRightClickHandler={canDisable ? disable : save}
        onLeftClickHandler={leave}
      />
      {store.isLoaded ? null : unread}
      {store.isLoaded ? (
        <DuoContentSafeAreaView>
          <FormScroll>
            <FormEditorCell
              type="num"
              title={t('scoreMultiple')}
              placeholder={t('enterIntegerGreaterThanMin', { min: '2' })}
              value={scoreTimes}
              maxLength={LONGEST_MULTIPLE}
              readOnly={!editable}
              showSeparator
              isWrong={store.isRefused}
              onValueChangeCheck={(text) => store.checkScoreTimes(text)}
              onValueChange={(text) => store.setScoreTimes(text)}
            />
            {children}
          </FormScroll>
          {editable ? (
            <FormFooter text={t(store.scoreMulStatus ? 'save' : 'saveAndEnable')} onClick={save} />
          ) : null}
        </DuoContentSafeAreaView>
      ) : null}
      <CustomKeyboardToolbar />
    </Page>
  );
});
