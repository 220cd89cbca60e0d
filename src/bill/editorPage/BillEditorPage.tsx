import type { ComponentProps, ReactNode } from 'react';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { DuoBillSceneEditorBridge } from '../../duo/DuoBillSceneBridges';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { Page } from '../../duo/Page';

interface Props extends ComponentProps<typeof DuoBillSceneEditorBridge> {
  header: ReactNode;
  children: ReactNode;
}

/** The page on which a bill is made, with its goods beside it where a window has room for two pages. */
export function BillEditorPage({ header, children, ...bridge }: Props) {
  return (
    <Page>
      <DuoBillSceneEditorBridge {...bridge} />
      {header}
      <DuoContentSafeAreaView>{children}</DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
}
