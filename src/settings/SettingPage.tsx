import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { CustomKeyboardToolbar } from '../components/form/CustomKeyboardToolbar';
import { endEditing } from '../components/form/endEditing';
import { FormFooter } from '../components/form/FormFooter';
import { FormScroll } from '../components/form/FormScroll';
import { useReading } from '../components/list/useReading';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { t } from '../core/texts/i18n';
import { DuoContentSafeAreaView } from '../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../duo/NavigationHeaderWithRoute';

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
  const styles = withPropsStyles(useTheme(), getStyles);

  const { unread } = useReading(() => source.load());

  function save() {
    endEditing();
    onSave?.();
  }

  return (
    <View style={styles.page}>
      {ground}
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        onLeftClickHandler={onBack}
        enableBackToHome="ask"
      />
      <DuoContentSafeAreaView style={[styles.page, ground ? styles.clear : null]}>
        {source.isLoaded ? top : null}
        {source.isLoaded ? (
          <FormScroll contentContainerStyle={styles.rows}>{children()}</FormScroll>
        ) : null}
        {source.isLoaded ? null : unread}
        {source.isLoaded && onSave ? <FormFooter text={t('save')} onClick={save} /> : null}
        {source.isLoaded ? bottom : null}
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    clear: { backgroundColor: 'transparent' },
    rows: { paddingTop: 10, paddingBottom: 24 },
  });
}
