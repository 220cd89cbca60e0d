import { TaskCentreView } from './TaskCentreView';
import { TaskCreationView } from './TaskCreationView';
import { TaskDetailView } from './TaskDetailView';

/** The centre, unless a task is being made or looked at. */
export interface TaskPage {
  instruction?: string;
  title?: string;
}

interface Props {
  page: TaskPage;
  onChange: (page: TaskPage | undefined) => void;
}

const nothing = () => undefined;

/** No gateway has tasks yet, so there are none to show. */
export function TaskPages({ page: { instruction, title }, onChange }: Props) {
  const onClose = () => onChange(undefined);
  if (instruction) {
    const none = { onCancel: nothing, onShare: nothing, onCopy: nothing };
    return <TaskCreationView {...none} instruction={instruction} results={[]} onClose={onClose} />;
  }
  if (title) {
    const choose = (text: string) => onChange({ instruction: text });
    return <TaskDetailView title={title} onChooseTemplate={choose} onClose={onClose} />;
  }
  return (
    <TaskCentreView
      background={[]}
      scheduled={[]}
      onOpen={(chosen) => onChange({ title: chosen })}
      onCancel={nothing}
      onToggle={nothing}
      onClose={onClose}
    />
  );
}
