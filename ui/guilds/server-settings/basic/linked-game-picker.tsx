/*
 * Lets the user link one game to the guild, and can name the current game before the list of games
 * has loaded.
 */
import { Labelled } from '../../../kit/controls/labelled.tsx';
import { Select } from '../../../kit/controls/select.tsx';
import { useGameOptions } from '../../use-game-options.ts';

interface LinkedGamePickerProps {
  /** The game's id, empty for none. */
  value: string;
  onChange: (id: string) => void;
  /** Shown while the list doesn't have the game. */
  currentGameName: string;
}

/**
 * The value and its handler travel together in choice, which is spread after control and so wins
 * over props of the same name.
 */
export function LinkedGamePicker({ currentGameName, ...choice }: LinkedGamePickerProps) {
  const { data: games = [] } = useGameOptions();
  return (
    <Labelled label="关联游戏">
      {(control) => (
        <Select
          {...control}
          {...choice}
          options={games}
          placeholder={currentGameName || '选择关联游戏'}
          allowClear
          searchable
          searchPlaceholder="搜索游戏"
          maxHeight={240}
          optionGap={8}
        />
      )}
    </Labelled>
  );
}
