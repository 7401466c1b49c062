# CTest runs this for each test program, named in `program`, and gets one test for each of its suites.
get_filename_component(name ${program} NAME)
execute_process(COMMAND ${program} --gtest_list_tests OUTPUT_VARIABLE listing ERROR_QUIET RESULT_VARIABLE status)
if(NOT status EQUAL 0)
    add_test(${name}.CannotListItsTests ${program} --gtest_list_tests)
    return()
endif()

string(REGEX MATCHALL "\n[A-Za-z0-9_/]+\\." suites "\n${listing}")
foreach(suite ${suites})
    string(REGEX REPLACE "[\n.]" "" suite ${suite})
    add_test(${name}.${suite} ${program} --gtest_filter=${suite}.* --gtest_brief=1)
    set_tests_properties(${name}.${suite} PROPERTIES TIMEOUT 900)
    # A suite that repeats its tests for many values lasts longest, so it starts first.
    if(suite MATCHES "/")
        set_tests_properties(${name}.${suite} PROPERTIES COST 200)
    endif()
endforeach()
