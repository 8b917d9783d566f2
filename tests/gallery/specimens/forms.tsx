/*
 * Lays out text fields, number fields, selects, switches and checkboxes in their variants. Fields
 * with a defaultValue keep their own text, while most of the other controls take their value from
 * the state in FormSpecimens and report back through its setters. Two of the selects share one
 * scheme, so a choice in either shows in both. The multiple select offers the same options but
 * keeps an array of its own.
 */
import { Search } from "lucide-react";
import { useState } from "react";
import {
  Checkbox,
  MultiSelect,
  NumberField,
  SearchableSelect,
  SegmentedControl,
  Select,
  TextArea,
  TextInput,
  ToggleSwitch,
} from "../../../apps/web/ui/index.ts";
import styles from "../gallery.module.css";
import { Row, Specimen, Stack } from "../specimen.tsx";

/**
 * The value is the label in lower case, "Graphite" becoming "graphite", and the state below has to
 * use that form. Only "Original" gets a separator, which sets "Default" apart from the rest.
 */
const schemes = ["Default", "Original", "Graphite", "Neon", "Voltage", "Prism"].map((label) => ({
  label,
  value: label.toLowerCase(),
  separatorBefore: label === "Original",
}));

/**
 * Here the label serves as the value unchanged, so the state holds "English" with its capital,
 * unlike the schemes.
 */
const languages = ["Dansk", "Deutsch", "English", "Español", "Français", "Italiano", "日本語"].map(
  (label) => ({ label, value: label }),
);

export function FormSpecimens() {
  // Fits the field's limits of 0.05 to 100 and its step: 0.05 plus 39 steps of 0.05 is 2. The line
  // width beside it has no state, so its value prop stays at 80 whatever is entered.
  const [seconds, setSeconds] = useState(2);
  // Has to be the value of an option, "default", and not its label "Default".
  const [scheme, setScheme] = useState("default");
  // The type admits null for no choice, which is the case the placeholder is there for.
  const [language, setLanguage] = useState<string | null>("English");
  // Two of the six schemes, again by value. The setter is passed on directly, so the select has to
  // hand back the whole new array, not just the entry that changed.
  const [flags, setFlags] = useState(["default", "neon"]);
  const [wraps, setWraps] = useState(true);
  const [numbers, setNumbers] = useState(false);
  // Has to equal the value of one of the segments: "ask", "auto" or "never". It is inferred as a
  // plain string, so the compiler would not notice a misspelt one here.
  const [conversion, setConversion] = useState("ask");
  // Controls the first checkbox only; the two after it are given no checked prop and keep their
  // own state.
  const [asks, setAsks] = useState(true);
  // The pattern field holds a bracket that is never closed, but its invalid look comes from
  // aria-invalid, as nothing here checks the text. Backslashes in a JSX attribute are literal and
  // must not be doubled. The address has a value without a change handler, which React accepts
  // because the field is read-only. Each switch repeats its visible text as aria-label, since the
  // span beside it is not tied to it as a label.
  return (
    <>
      <Specimen title="Text fields">
        <Stack>
          <TextInput placeholder="optional test description" />
          <TextInput
            aria-label="File name"
            defaultValue="gateway.log"
            maxLength={120}
            showLengthCounter
            copyButton
          />
          <TextInput icon={Search} defaultValue="lookahead" clearButton aria-label="Search" />
          <TextInput codeInput defaultValue="[45\d\d" aria-invalid aria-label="Pattern" />
          <TextInput readOnly value="https://example.org/r/a1B2c3" aria-label="Address" />
          <TextInput
            aria-label="Remark"
            size="small"
            disabled
            defaultValue="Small and switched off"
          />
          <TextArea
            codeInput
            rows={2}
            defaultValue="06:41:02 tern-1 POST /session 503 2004ms"
            aria-label="Test string"
          />
          <TextArea
            rows={2}
            maxLength={500}
            showLengthCounter
            placeholder="What does it match?"
            aria-label="Description"
          />
        </Stack>
      </Specimen>

      <Specimen title="Numbers and selects">
        <Row>
          <NumberField
            aria-label="Longest execution"
            decrementLabel="Less time"
            incrementLabel="More time"
            min={0.05}
            max={100}
            step={0.05}
            unit="second"
            value={seconds}
            onValueCommitted={setSeconds}
          />
          <NumberField
            aria-label="Line width"
            decrementLabel="Narrower"
            incrementLabel="Wider"
            unit="px"
            value={80}
            onValueCommitted={() => {}}
          />
        </Row>
        <Row>
          <Select
            aria-label="Colour scheme"
            options={schemes}
            value={scheme}
            onValueChange={setScheme}
          />
          <Select
            aria-label="Category"
            variant="inline"
            color="action"
            options={schemes}
            value={scheme}
            onValueChange={setScheme}
          />
          <Select
            aria-label="Order"
            variant="ghost"
            options={schemes}
            placeholder="Choose an order"
            onValueChange={() => {}}
          />
        </Row>
        <Row>
          <SearchableSelect
            aria-label="Language"
            emptyText="No language found"
            searchPlaceholder="Search languages"
            placeholder="Choose a language"
            options={languages}
            value={language}
            onValueChange={setLanguage}
          />
          <MultiSelect
            aria-label="Schemes"
            options={schemes}
            value={flags}
            onValueChange={setFlags}
          />
        </Row>
      </Specimen>

      <Specimen title="Choices">
        <Stack>
          <div className={styles.field}>
            <span>Wrap long lines</span>
            <ToggleSwitch aria-label="Wrap long lines" checked={wraps} onCheckedChange={setWraps} />
          </div>
          <div className={styles.field}>
            <span>Show line numbers in regex</span>
            <ToggleSwitch
              aria-label="Show line numbers in regex"
              checked={numbers}
              onCheckedChange={setNumbers}
            />
          </div>
          <div className={styles.field}>
            <span>When switching regex flavors</span>
            <SegmentedControl
              aria-label="When switching regex flavors"
              items={[
                { value: "ask", label: "Ask" },
                { value: "auto", label: "Auto" },
                { value: "never", label: "Never" },
              ]}
              value={conversion}
              onValueChange={setConversion}
            />
            <p>Convert your pattern after a flavor switch.</p>
          </div>
          <Row>
            <Checkbox checked={asks} onCheckedChange={setAsks}>
              Don’t ask again
            </Checkbox>
            <Checkbox>Include groups</Checkbox>
            <Checkbox disabled>Not now</Checkbox>
          </Row>
        </Stack>
      </Specimen>
    </>
  );
}
