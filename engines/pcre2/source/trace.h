/* What the traced matcher reports to the debugger. Included into a copy of pcre2_match.c before its
   function match(), whose macros (Feptr, Frdepth, ...) read the frame F.

   The matcher opens a frame for each group, lookaround, call and choice point, and numbers it with
   its depth. A frame that ends hands its result to an earlier one, which then goes on. */

/* The kinds of event; the worker's trace recorder has the same list. */
enum {
  EVENT_ATTEMPT, /* matching starts at a position of the subject, in frame 0 */
  EVENT_ENTER,   /* a new frame */
  EVENT_ITEM,    /* the frame comes to an item of the pattern, also to "|", ")" and its end */
  EVENT_RETURN,  /* the frame ends: it failed, was cut by a verb, or succeeded as an inner part */
  EVENT_RESUME,  /* the frame goes on after an inner one: 0 by backtracking, 1 after a success */
  EVENT_FINISH,  /* the attempt is over */
  EVENT_MATCH    /* the end of the pattern is reached */
};

/* In glue.c: hands the record to the debugger; not 0 when the match must stop. */
int report_debug_event(const int32_t *record);

/* A frame that gets the control back and only passes the same result on is not reported. So its
   resume event waits here until it does anything else. */
static int held;        /* the current frame has the control back and has done nothing yet */
static int held_result; /* with this result */

/* The build gives the traced matcher's frames three more fields: `item_offset` and `item_length` of the
   frame's latest item, 0 for none, and `left_at`, where the frame stood when it opened the next one. */

static int went_back;  /* the last frame to go on did so by backtracking */
static int inside_not; /* a negative assertion's inside has matched, so the assertion fails */

static int trace_record(int kind, heapframe *F, int parent, int result, match_block *mb) {
  static int32_t record[13]; /* the debugger copies what it needs before it returns */
  int is_item = kind == EVENT_ITEM;
  record[0] = kind;
  record[1] = (int32_t)Frdepth;
  record[2] = parent;
  record[3] = result;
  record[4] = is_item ? F->item_offset : 0;
  record[5] = is_item ? F->item_length : 0;
  record[6] = (int32_t)(Fstart_match - mb->start_subject);       /* \K moves it */
  record[7] = (int32_t)(Feptr - mb->start_subject);
  record[8] = (int32_t)(Foffset_top / 2);
  record[9] = (int32_t)(intptr_t)Fovector; /* start and end of each group from 1 on, unset is -1 */
  record[10] = 0;
  record[11] = (int32_t)(intptr_t)Fmark;
  record[12] = is_item && went_back ? 2 : 0; /* the library's own flag is also set after a success */
  if (record[5] > 0 || kind == EVENT_ATTEMPT) went_back = 0;
  return report_debug_event(record) != 0;
}

/* The current frame is about to do something. A lazy repeat has then taken one more character, which is
   reported as if it came to its item again. */
static int trace_resume(heapframe *F, match_block *mb) {
  if (!held) return 0;
  held = 0;
  went_back = held_result != MATCH_MATCH; /* also after a verb, whose effect ended at this frame */
  PCRE2_SPTR at = Feptr;
  int takes_more = went_back && F->item_length > 0 && at > F->left_at;
  if (takes_more) Feptr = F->left_at;
  int parent = (int)Frdepth - 1;
  int stops = trace_record(EVENT_RESUME, F, parent, !went_back, mb) ||
              (takes_more && trace_record(EVENT_ITEM, F, parent, MATCH_NOMATCH, mb));
  Feptr = at;
  return stops;
}

/* The current frame is about to open another one. */
static int trace_leave(heapframe *F, match_block *mb) {
  int stops = trace_resume(F, mb);
  F->left_at = Feptr;
  return stops;
}

static int trace_event(int kind, heapframe *F, match_block *mb) {
  int result = kind == EVENT_MATCH ? MATCH_MATCH : MATCH_NOMATCH;
  if (kind == EVENT_ENTER || kind == EVENT_ATTEMPT) F->item_length = 0;
  return trace_resume(F, mb) || trace_record(kind, F, (int)Frdepth - 1, result, mb);
}

/* The frame comes to an item, whose place in the pattern stands in a callout. */
static int trace_item(heapframe *F, PCRE2_SPTR callout, int length, match_block *mb) {
  if (trace_resume(F, mb)) return 1;
  F->item_offset = (int32_t)GET(callout, 1);
  F->item_length = length;
  return trace_event(EVENT_ITEM, F, mb);
}

/* An alternative of a lookbehind has stepped back in the subject. An empty item tells from where. */
static int trace_step_back(heapframe *F, int length, match_block *mb) {
  PCRE2_SPTR at = Feptr;
  Feptr = ((heapframe *)((char *)F - Fback_frame))->eptr;
  int stops = trace_item(F, Fecode + length, 0, mb);
  Feptr = at;
  return stops;
}

static int trace_attempt(heapframe *F, match_block *mb) {
  held = 0;
  return trace_event(EVENT_ATTEMPT, F, mb);
}

/* The frame ends with rrc and the frame number `to` gets the control, or none (-1). */
static int trace_return(heapframe *F, int to, int rrc, match_block *mb) {
  int result = rrc == MATCH_ACCEPT || rrc == MATCH_KETRPOS ? MATCH_MATCH : rrc;
  if (inside_not) result = MATCH_NOMATCH;
  int passed_on = held && held_result == result;
  inside_not = 0;
  held = to >= 0;
  held_result = result;
  return !passed_on && trace_record(EVENT_RETURN, F, to, result, mb);
}

static int trace_finish(heapframe *F, PCRE2_SPTR start_match, int rc, match_block *mb) {
  held = 0;
  Frdepth = 0;
  Fstart_match = start_match;
  return trace_record(EVENT_FINISH, F, -1, rc, mb);
}
