#include "art/jobs.h"

namespace art {

void add_figure_jobs(Bakery&) {}
void add_figure_sheets(Bakery&) {}

}  // namespace art
