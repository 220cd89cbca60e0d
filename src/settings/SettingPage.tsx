import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { CustomKeyboardToolbar } from '../components/form/CustomKeyboardToolbar';
import { endEditing } from '../components/form/endEditing';
import { FormFooter } from '../components/form/FormFooter';
import { FormScroll } from '../components/form/FormScroll';
import { useReading } from '../components/list/useReading';
import { t } from '../core/texts/i18n';
import { DuoContentSafeAreaView } from '../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../duo/NavigationHeaderWithRoute';
import { Page } from '../duo/Page';

interface Props {
  title: string;
  source: { readonly isLoaded: boolean; load(): Promise<unknown> };
  /** Stands above the rows and doesn't scroll with them. */
  top?: ReactNode;
  bottom?: ReactNode;
  /** Drawn behind it all. */
  ground?: ReactNode;
  /** Draws the rows once the stored values are there. */
  children: () => ReactNode;
  /** For what isn't saved at once. */
  onSave?: () => void;
  /** What `useUnsavedWork` gives. */
  onBack?: () => void;
}

/**
 * A page of the settings: it loads what is stored, and offers to try again where that fails, since
 * nobody may change what he hasn't seen.
 */
export const SettingPage = observer(function SettingPage(props: Props) {
  const { title, source, top, bottom, ground, children, onSave, onBack } = props;

  const { unread } = useReading(() => source.load());

  function save() {
    endEditing();
    onSave?.();
  }

  return (
    <Page>
      {ground}
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        onLeftClickHandler={onBack}
        enableBackToHome="ask"
      />
      <DuoContentSafeAreaView style={ground ? styles.onGround : undefined}>
        {source.isLoaded ? top : null}
        {source.isLoaded ? (
          <FormScroll contentContainerStyle={styles.rows}>{children()}</FormScroll>
        ) : null}
        {source.isLoaded ? null : unread}
        {source.isLoaded && onSave ? <FormFooter text={t('save')} onClick={save} /> : null}
        {source.isLoaded ? bottom : null}
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const styles = StyleSheet.create({
  onGround: { flex: 1 },
  rows: { paddingTop: 10, paddingBottom: 24 },
});
