import {
  Anchor,
  Asterisk,
  Brackets,
  Flag,
  FlaskConical,
  Folders,
  Gem,
  GraduationCap,
  Library,
  ListFilter,
  Parentheses,
  Regex,
  Repeat2,
  Replace,
  TextSearch,
  Workflow,
} from "lucide-react";
import type { IconComponent } from "./icon.ts";

/** The sign of every page and editor mode, the same wherever it is named. */
export const pageIcons = {
  regex: Regex,
  match: TextSearch,
  substitution: Replace,
  extraction: ListFilter,
  "unit-tests": FlaskConical,
  "text-pipeline": Workflow,
  library: Library,
  account: Folders,
  quiz: GraduationCap,
} satisfies Record<string, IconComponent>;

/** The sign of every category of the quick reference and of the suggestions. */
export const quickrefCategoryIcons = {
  anchors: Anchor,
  characterClasses: Brackets,
  flagsModifiers: Flag,
  general: Gem,
  groups: Parentheses,
  meta: Asterisk,
  quantifiers: Repeat2,
  substitution: pageIcons.substitution,
} satisfies Record<string, IconComponent>;
