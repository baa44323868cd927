/*
 * Checks a command against the table of known commands before a handler reads its fields. The type
 * selects the expected fields, and every listed field that is present must hold its kind of value.
 * A field left undefined passes, so handlers must still cope with missing ones.
 */
import { own } from '../../shared/kit/own.ts';
import {
  COMMANDS,
  type CommandRequest,
  type CommandType,
  type FieldKind,
  type FieldKinds,
} from '../../shared/types/commands.ts';

const isText = (value: unknown): boolean => typeof value === 'string';

const isTexts = (value: unknown): boolean => Array.isArray(value) && value.every(isText);

/**
 * Number.isFinite turns away NaN, Infinity and numeric strings such as '5'.
 */
const HOLDS: { readonly [Kind in keyof FieldKinds]: (value: unknown) => boolean } = {
  text: isText,
  number: Number.isFinite,
  flag: (value) => typeof value === 'boolean',
  texts: isTexts,
  record: (value) => typeof value === 'object' && value !== null && !Array.isArray(value),
  choice: (value) => value === null || isText(value),
  selection: (value) => value === null || isTexts(value),
};

/**
 * A kind is either a key of HOLDS or a list of permitted values, which must match exactly.
 */
const holds = (kind: FieldKind, value: unknown): boolean =>
  typeof kind === 'string' ? HOLDS[kind](value) : kind.includes(value as string);

/** Whether this is a known command whose fields all have the right types: handlers rely on it. */
export function isSound(command: CommandRequest): command is CommandRequest & { type: CommandType } {
  const fields: Readonly<Record<string, FieldKind>> | undefined = own(COMMANDS, command.type);
  return (
    !!fields &&
    Object.entries(fields).every(([name, kind]) => command[name] === undefined || holds(kind, command[name]))
  );
}
